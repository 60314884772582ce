import type { DataFrom } from "@/channels/service/route";
import { insertion, readRow, runOnCourses } from "@/common/manager/course_database";
import { CourseInfo } from "@/common/model/course_info";
import { isFirstInstall } from "@/common/util/first_install";
import { ask, get, readReply } from "@/common/util/http_util";
import { watchLearner } from "@/common/util/learner";
import { asList } from "@/toolkit/json";
import { platform } from "@/toolkit/platform";
import { wait } from "@/toolkit/timer";

const firstWait = 2000;
const laterWait = 500;
const retryWait = 2000;

interface Listener {
  onCards: (cards: CourseInfo[]) => void;
  onFailure: (message: string) => void;
}

/** The cards of the home page, of which the last ones are kept for the next start. */
export class CourseInfoManager {
  static readonly instance = new CourseInfoManager();

  private constructor() {}

  /** The listener may be told several times: of the kept cards, and of what the service answers. */
  async getCourseInfoList(listener: Listener, { needCache = false } = {}): Promise<void> {
    if (needCache) {
      const cards = await this.query();
      if (cards.length > 0) listener.onCards(cards);
    }
    // On Android the service does not know the phone at once.
    if (platform.isAndroid) await wait((await isFirstInstall()) ? firstWait : laterWait);
    await this.fetch(listener, true);
  }

  async update(card: CourseInfo): Promise<void> {
    await runOnCourses([rowOf(card)]);
  }

  private async query(): Promise<CourseInfo[]> {
    const rows = await runOnCourses([{ sql: "select * from course_info order by rowid" }]);
    return rows.flatMap((row) => CourseInfo.fromJson(readRow(row, ["teacher", "course"])) ?? []);
  }

  private async fetch(listener: Listener, mayRetry: boolean): Promise<void> {
    const isHere = watchLearner();
    const reply = await ask(get, "/qz_course/v1/homepage");
    // Another learner has asked for cards of her own.
    if (!isHere()) return;
    const cards = readReply(reply, readCards);
    if (typeof cards === "string") {
      listener.onFailure(cards);
    } else {
      void runOnCourses([{ sql: "delete from course_info" }, ...cards.map(rowOf)]);
      listener.onCards(cards);
    }
    if (mayRetry && typeof reply !== "string" && (typeof cards === "string" || !cards.length)) {
      await wait(retryWait);
      await this.fetch(listener, false);
    }
  }
}

const readCards = ({ courses }: DataFrom<"GET /qz_course/v1/homepage">) =>
  asList(courses, CourseInfo.fromJson);

function rowOf(card: CourseInfo) {
  const { teacher = null, course = null, ...row } = card.toJson();
  return insertion("course_info", { ...row, teacher, course });
}
