import type { ReactNode } from "react";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { CentredProgress } from "@/common/component/customized_progress_indicator";
import { dark } from "@/common/constant/colors";
import { currentSceneName } from "@/common/util/common_page_observer";
import { currentPageRoutes } from "@/common/util/push_page_route";
import { ConversationListManager } from "@/im/manager/conversation_list_manager";
import type { Conversation } from "@/packages/zr_im/model/im_conversation";
import { Box, Column } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import type { ViewContext } from "@/toolkit/view_context";

export const serviceBackground = 0xfff6f6f6;
const barHeight = 44;

/** The room below the title. */
export function serviceListHeight({ screen }: ViewContext): number {
  return screen.height - screen.padding.top - barHeight;
}

/** Closes the messages in a sheet and all that lies over them, down to the call below. */
export function closeMessagesSheet(
  { navigator }: ViewContext,
  { disableDismissAnimation = false } = {},
): void {
  const top = currentPageRoutes.at(-1);
  if (top) top.disableDismissAnimation = disableDismissAnimation;
  navigator.popUntil(() => currentSceneName() === "VideoChatPage");
}

interface ServicePageFrameProps {
  title: string;
  conversation: Conversation;
  isLoading: boolean;
  children: ReactNode;
}

/** Around what the service has sent to the user. */
export class ServicePageFrame extends State<ServicePageFrameProps> {
  private readonly isOverSheet = this.context.navigator.routes.some(({ kind }) => kind === "sheet");

  protected build(): ReactNode {
    const { title, conversation, isLoading, children } = this.props;
    const { conversationId } = conversation;
    return (
      <Column height="100%" cross="stretch" color={serviceBackground}>
        <CustomizedAppBar
          context={this.context}
          title={title}
          titleStyle={{ weight: 500 }}
          backgroundColor={serviceBackground}
          badgeCount={ConversationListManager.instance.unreadCountBeside(conversationId)}
          actions={this.isOverSheet && this.buildCloseButton()}
        />
        {isLoading ? (
          <Box flex={1}>
            <CentredProgress />
          </Box>
        ) : (
          children
        )}
      </Column>
    );
  }

  private buildCloseButton(): ReactNode {
    const close = () => closeMessagesSheet(this.context, { disableDismissAnimation: true });
    return (
      <Tap height="100%" radius={8} onTap={close}>
        <Box height="100%" padding={{ horizontal: 16 }} align="center">
          <Text size={15} color={dark}>
            关闭
          </Text>
        </Box>
      </Tap>
    );
  }
}
