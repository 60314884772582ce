import type { ReactNode } from "react";
import { CustomizedButton, SimpleButton } from "@/common/component/customized_button";
import { CustomizedProgressIndicator } from "@/common/component/customized_progress_indicator";
import { dark, grey, light } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { Image } from "@/toolkit/image";
import { Box, Column } from "@/toolkit/layout";
import { Text } from "@/toolkit/text";

interface EmptyDataSetWidgetProps {
  onPressed?: (() => void) | undefined;
  image?: ReactNode;
  msg?: string | undefined;
  /** The title of a yellow button. */
  actionText?: string | undefined;
  buttonRadius?: number | undefined;
  /** Shown in place of the yellow button. */
  button?: ReactNode;
  /** A tap anywhere is the action. */
  allTouchable?: boolean | undefined;
  color?: number | undefined;
}

interface ActionProps {
  onPressed?: (() => void) | undefined;
}

const emptyPicture = "images/ic_no_bought_course.png";
const small = <Image name={emptyPicture} width={97} height={105} />;
const large = <Image name={emptyPicture} width={120} height={108} />;
const noNetwork = <Image name="images/ic_network_error.png" width={120} height={108} />;

const busy = (
  <Box width={120} height={108} align="center">
    <CustomizedProgressIndicator />
  </Box>
);

/** What a page shows when it has nothing to show. */
export function EmptyDataSetWidget(props: EmptyDataSetWidgetProps) {
  const { onPressed, image, msg, actionText, buttonRadius = 3, allTouchable, color } = props;
  const button = actionText ? (
    <CustomizedButton.mainYellowStyle
      width={159}
      title={actionText}
      titleStyle={{ size: 16, weight: 500 }}
      borderRadius={buttonRadius}
      onTap={onPressed}
    />
  ) : (
    props.button
  );
  const content = (
    <Column width="100%" height="100%" main="center" gap={30} color={color}>
      {image}
      <Text size={15} color={grey} align="center">
        {msg}
      </Text>
      {!allTouchable && button}
    </Column>
  );
  if (!allTouchable) return content;
  return (
    <SimpleButton width="100%" height="100%" highlightColor={0xffffffff} onPressed={onPressed}>
      {content}
    </SimpleButton>
  );
}

EmptyDataSetWidget.emptyData = ({ onPressed }: ActionProps) => (
  <EmptyDataSetWidget
    image={small}
    msg="暂无数据"
    button={
      <CustomizedButton.mainYellowStyle
        width={159}
        height={40}
        title="刷新试试"
        titleStyle={{ size: 16, weight: 500 }}
        onTap={onPressed}
      />
    }
  />
);

EmptyDataSetWidget.emptyDataAllTouchable = ({ onPressed }: ActionProps) => (
  <EmptyDataSetWidget
    allTouchable
    image={large}
    msg="暂无数据，点击屏幕刷新"
    onPressed={onPressed}
  />
);

EmptyDataSetWidget.emptyDataAllTouchableWithMessage = (
  props: ActionProps & { message: string },
) => (
  <EmptyDataSetWidget allTouchable image={large} msg={props.message} onPressed={props.onPressed} />
);

EmptyDataSetWidget.networkError = ({ onPressed, isBusy }: ActionProps & { isBusy?: boolean }) => (
  <EmptyDataSetWidget
    allTouchable
    image={isBusy ? busy : noNetwork}
    msg="网络不可用，点击屏幕重试"
    onPressed={onPressed}
  />
);

EmptyDataSetWidget.unLogin = ({ onPressed }: ActionProps) => (
  <EmptyDataSetWidget allTouchable image={large} msg="点击登录查看消息" onPressed={onPressed} />
);

EmptyDataSetWidget.noBoughtCourses = ({ onPressed }: ActionProps) => (
  <EmptyDataSetWidget
    image={small}
    msg="尚未购买课程"
    actionText={onPressed && "去选购"}
    buttonRadius={25}
    onPressed={onPressed}
  />
);

EmptyDataSetWidget.noPracticedDialogue = (props: ActionProps & { masteredMode?: boolean }) => (
  <EmptyDataSetWidget
    image={small}
    msg={props.masteredMode ? "还没有关掉字幕完成过对话" : "还没有练过对话哟～\n快去学习吧"}
    actionText="去练习对话"
    buttonRadius={25}
    onPressed={props.onPressed}
  />
);

EmptyDataSetWidget.noFriend = ({ onPressed }: ActionProps) => (
  <EmptyDataSetWidget
    image={small}
    msg="啊噢～你还没有好友"
    color={0xfff7f7f7}
    button={
      onPressed && (
        <CustomizedButton
          width={163}
          height={40}
          buttonColor={0x00ffffff}
          highlightedColor={0x00ffffff}
          borderWidth={0.5}
          borderColor={light}
          title="找朋友"
          titleStyle={{ color: dark, size: 16, weight: QZFonts.medium }}
          onTap={onPressed}
        />
      )
    }
  />
);

EmptyDataSetWidget.noRedeemRecord = () => <EmptyDataSetWidget image={small} msg="暂无兑换记录" />;

EmptyDataSetWidget.emptyVideo = () => <EmptyDataSetWidget image={small} msg="这个视频木有了" />;
