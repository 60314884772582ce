import { CustomizedButton } from "@/common/component/customized_button";
import { light } from "@/common/constant/colors";

interface OutlinedButtonProps {
  title: string;
  onTap: () => void;
}

/** The button of dialogs that lie over a blurred page. */
export function OutlinedButton({ title, onTap }: OutlinedButtonProps) {
  return (
    <CustomizedButton
      width={145}
      height={42}
      buttonColor={0x00ffffff}
      borderWidth={0.5}
      borderColor={light}
      title={title}
      titleStyle={{ color: 0xffffffff, size: 16 }}
      onTap={onTap}
    />
  );
}
