/*
 * Reads the facts of a course from JSON and writes them back under the same keys, so that a course
 * can be kept and read again. A missing field does not reject the course, it just stays undefined;
 * callers that need an id or a name have to check for them, as CourseInfo does.
 */
import type { CourseFacts } from "@/channels/service/course";
import { asInt, asText, isMap, type JsonMap } from "@/toolkit/json";

export class Course {
  id: string | undefined;
  name: string | undefined;
  foreignName: string | undefined;
  target: string | undefined;
  teacherId: string | undefined;
  createTime: number | undefined;
  lastUpdateTime: number | undefined;
  status: number | undefined;
  coverImage: string | undefined;
  price: number | undefined;
  noRedPacket = false;
  description: unknown[] = [];

  static fromJson(this: void, json: unknown): Course | undefined {
    if (!isMap<CourseFacts>(json)) return undefined;
    const course = new Course();
    course.id = asText(json.id);
    course.name = asText(json.name);
    course.foreignName = asText(json.foreign_name);
    course.target = asText(json.target);
    course.teacherId = asText(json.teacher_id);
    course.createTime = asInt(json.create_time);
    course.lastUpdateTime = asInt(json.last_update_time);
    course.status = asInt(json.status);
    course.coverImage = asText(json.cover_image);
    course.price = asInt(json.price);
    // Only the number 1 sets the flag, not true or "1", so toJson has to write 1 or 0 for it to
    // survive.
    course.noRedPacket = json.no_red_packet === 1;
    // The parts are taken over as they came, so whoever uses them must test their shape.
    course.description = Array.isArray(json.description) ? json.description : [];
    return course;
  }

  toJson(): JsonMap {
    return {
      id: this.id,
      name: this.name,
      foreign_name: this.foreignName,
      target: this.target,
      teacher_id: this.teacherId,
      create_time: this.createTime,
      last_update_time: this.lastUpdateTime,
      status: this.status,
      cover_image: this.coverImage,
      price: this.price,
      no_red_packet: this.noRedPacket ? 1 : 0,
      description: this.description,
    };
  }
}
