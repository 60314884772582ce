import type { Money } from "@/common/manager/account_money";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { CourseInfo } from "@/common/model/course_info";
import { LastKnown } from "@/common/util/last_known";
import { asInt, asList, isMap } from "@/toolkit/json";

/** The courses of whoever is here, the one learned last first. */
export const ownCourses = new LastKnown<CourseInfo[]>({
  key: "own_courses",
  ask: (mayGoOn) => UserAccountManager.instance.getUserBoughtCourses(mayGoOn),
  read: (json) => asList(json, CourseInfo.fromJson),
  write: (courses) =>
    courses.map((course) => ({ ...course.toJson(), count_info: course.countInfo?.toJson() })),
});

/** The money of who has no record that tells it. */
export const ownMoney = new LastKnown<Pick<Money, "balance" | "scholarship">>({
  key: "own_money",
  ask: (mayGoOn) => UserAccountManager.instance.getUserBalance(mayGoOn),
  read: (json) => {
    const [balance, scholarship] = isMap(json) ? [json.balance, json.scholarship].map(asInt) : [];
    return balance === undefined || scholarship === undefined
      ? undefined
      : { balance, scholarship };
  },
});
