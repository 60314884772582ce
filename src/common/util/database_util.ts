import { Alog } from "@/packages/zr_alog/alog";
import { SqlDatabase } from "@/toolkit/sqlite";
import { textOf } from "@/toolkit/text_of";

const lessonColumns = `
  lesson_id text primary key,
  status integer,
  lesson_data text,
  expr int,
  next_lesson text,
  teacher text,
  zip_url text`;

const schema = [
  `create table if not exists class (${lessonColumns})`,
  `create table if not exists challenge (${lessonColumns})`,
  `create table if not exists course_info (
    id text primary key,
    first_lesson text,
    latest_taken_vid text,
    latest_taken_lesson text,
    teacher text,
    course text,
    has_bought integer)`,
  `create table if not exists CourseDetail (
    course_id text primary key,
    count_info text,
    course text,
    teacher text,
    lessons text,
    stat_infos text,
    status text,
    has_bought integer,
    purchased_number integer)`,
];

/** The database of courses and lessons, a cache of what the service knows. */
export class DatabaseUtils {
  private static made: DatabaseUtils | undefined;

  /** There once `openDB` has succeeded. */
  database: SqlDatabase | undefined;
  private opening: Promise<void> | undefined;

  private constructor() {}

  static get instance(): DatabaseUtils {
    return (DatabaseUtils.made ??= new DatabaseUtils());
  }

  /** Never fails: without a database, `database` stays as it is. */
  openDB(): Promise<void> {
    // A second connection would find the files taken.
    this.opening ??= this.open().finally(() => (this.opening = undefined));
    return this.opening;
  }

  private async open(): Promise<void> {
    const wasOpen = this.database?.isOpen;
    try {
      if (!wasOpen) this.database = await SqlDatabase.open("lesson.db");
      // Each time, since the browser may have taken its files away.
      await this.database?.transaction(schema.map((sql) => ({ sql })));
    } catch (error) {
      void Alog.error("DatabaseUtils", textOf(error));
      // It can write no more. The next one makes new files.
      this.database?.close();
      if (wasOpen) await this.open();
    }
  }
}
