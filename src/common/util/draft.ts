import { recordedStore } from "@/common/util/learner";
import type { ViewKey } from "@/toolkit/state";
import type { TextField } from "@/toolkit/text_field";

/** What is typed into a field, kept until it has been sent: the page or the app may end before. */
export class Draft {
  private readonly store = recordedStore();

  constructor(private readonly key: string) {}

  /** What is being typed already stays. */
  async restore(field: ViewKey<TextField>): Promise<void> {
    const text = (await this.store).getString(this.key);
    if (text && field.state?.text === "") field.state.text = text;
  }

  readonly keep = (text: string): void => {
    void this.store.then((store) => {
      if (text) void store.setString(this.key, text);
      else store.remove(this.key);
    });
  };
}
