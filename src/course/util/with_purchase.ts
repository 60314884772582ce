import { CourseDetail } from "@/common/model/course_detail";

/** The course as it is after "buyOrRedeemCourse" has told of `courseIds`. */
export function withPurchase(course: CourseDetail, courseIds: unknown): CourseDetail {
  const isBought = Array.isArray(courseIds) && courseIds.includes(course.course?.id);
  return isBought ? new CourseDetail({ ...course, hasBought: true }) : course;
}
