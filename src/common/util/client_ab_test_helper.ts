import { phoneStore } from "@/common/util/learner";

const key = "at_machine";

/** A tester's choice of the sub-tab that the speaking tab opens on. */
export class ClientAbTestHelper {
  static readonly instance = new ClientAbTestHelper();

  /** "yes" for practice with the machine, "no" for a live chat; unset leaves it to the host. */
  tabAtMachine: string | undefined;

  private constructor() {}

  async loadData(): Promise<void> {
    this.tabAtMachine = (await phoneStore()).getString(key);
  }

  async setTabAtMachine(value: string | undefined): Promise<void> {
    this.tabAtMachine = value;
    const store = await phoneStore();
    if (value === undefined) store.remove(key);
    else await store.setString(key, value);
  }
}

const challengeEntries = new Set([
  "challenge",
  "challenge_fail",
  "challenge_goback",
  "challenge_h5",
  "challenge_rechallenge",
  "challenge_success_with_tip",
  "replay_rechallenge",
  "replay_for_highscore",
  "replay_nextlesson",
]);

/** Whether a lesson is opened from its dubbing challenge. */
export const EnterFromType = {
  fromChallenge: (enterFrom: string | undefined) => challengeEntries.has(enterFrom ?? ""),
};
