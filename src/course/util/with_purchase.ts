import { CourseDetail } from "@/common/model/course_detail";

/** The course as it is after "buyOrRedeemCourse" has told of `courseIds`. */
export function withPurchase(course: CourseDetail, courseIds: string[] | null): CourseDetail {
  const isBought = courseIds?.includes(course.course?.id ?? "") ?? false;
  return isBought ? new CourseDetail({ ...course, hasBought: true }) : course;
}
