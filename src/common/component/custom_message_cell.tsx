import type { ReactNode } from "react";
import { CustomizedListTile } from "@/common/component/customized_list_tile";
import { QZCircleAvatar } from "@/common/component/qz_circle_avatar";
import { dark, pale } from "@/common/constant/colors";

interface CustomMessageCellProps {
  avatar: string | undefined;
  sender: string | undefined;
  /** Shown under the sender's name. */
  contentWidget: ReactNode;
  /** Shown at the right end, such as a button. */
  accessoryView?: ReactNode;
  onTap?: (() => void) | undefined;
}

/** Somebody who asks for something, in a list of requests. */
export function CustomMessageCell(props: CustomMessageCellProps) {
  const { avatar, sender, contentWidget, accessoryView, onTap } = props;
  return (
    <CustomizedListTile
      height={76}
      contentPadding={{ horizontal: 16, vertical: 10 }}
      imageView={<QZCircleAvatar radius={28} avatarUrl={avatar} backgroundColor={pale} />}
      imageViewPadding={{ right: 12 }}
      title={sender}
      titleStyle={{ color: dark, size: 17, weight: 600 }}
      subTitleWidget={contentWidget}
      titlesPadding={{ top: 1 }}
      accessoryView={accessoryView}
      onTap={onTap}
    />
  );
}
