/*
 * Reads a teacher from the service's json and writes one back. Fields are checked one by one, and
 * only json that is not a map gives no teacher at all. `user_id` is the one key whose spelling
 * differs from its field.
 */
import type { TeacherCard } from "@/channels/service/course";
import { asText, isMap, type JsonMap } from "@/toolkit/json";

export class Teacher {
  id: string | undefined;
  name: string | undefined;
  intro: string | undefined;
  userId: string | undefined;
  avatar: string | undefined;
  label: string[] | undefined;

  static fromJson(this: void, json: unknown): Teacher | undefined {
    if (!isMap<TeacherCard>(json)) return undefined;
    const teacher = new Teacher();
    teacher.id = asText(json.id);
    teacher.name = asText(json.name);
    teacher.intro = asText(json.intro);
    teacher.userId = asText(json.user_id);
    teacher.avatar = asText(json.avatar);
    const { label } = json;
    // The list is taken whole or not at all: ["a", 1] leaves the label undefined.
    if (Array.isArray(label) && label.every((each) => typeof each === "string")) {
      teacher.label = [...label];
    }
    return teacher;
  }

  toJson(): JsonMap {
    const { id, name, intro, userId, avatar, label } = this;
    return { id, name, intro, user_id: userId, avatar, label };
  }
}
