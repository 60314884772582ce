/*
 * Draws a select with which a tester fixes the tab that the app opens on. It has no state: the
 * shown value is read from `ClientAbTestHelper` at each render, and a new choice is written back
 * there.
 */
import type { CSSProperties } from "react";
import { QZToast } from "@/common/component/toast";
import { ClientAbTestHelper } from "@/common/util/client_ab_test_helper";

const choices = [
  ["", "启动App默认在哪个Tab由AB决定"],
  ["yes", "启动App默认在「机器对练」"],
  ["no", "启动App默认在「真人闪聊」"],
] as const;

const style: CSSProperties = {
  width: "calc(100% - 30px)",
  height: 48,
  margin: "0 15px",
  border: 0,
  borderBottom: "0.5px solid #ededed",
  background: "#fff",
  color: "inherit",
  font: "inherit",
  fontSize: 15,
};

interface TabAtMachineChoiceProps {
  isShown: boolean;
  onChanged: () => void;
}

/** Lets a tester choose what the speaking tab opens on. */
export function TabAtMachineChoice({ isShown, onChanged }: TabAtMachineChoiceProps) {
  if (!isShown) return null;
  const helper = ClientAbTestHelper.instance;
  const choose = (value: string) => {
    // An option's value is a string, so the entry for the AB test is turned into `undefined` here.
    void helper.setTabAtMachine(value || undefined);
    // Gives the owner the chance to render again; nothing in this component would do so.
    onChanged();
    QZToast.showToast("修改成功，重启生效");
  };
  return (
    <select
      value={helper.tabAtMachine ?? ""}
      onChange={(event) => choose(event.target.value)}
      style={style}
    >
      {choices.map(([value, text]) => (
        <option key={value} value={value}>
          {text}
        </option>
      ))}
    </select>
  );
}
