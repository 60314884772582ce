import { CustomizedButton } from "@/common/component/customized_button";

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
      borderColor={0xffbdbdbd}
      title={title}
      titleStyle={{ color: 0xffffffff, size: 16 }}
      onTap={onTap}
    />
  );
}
