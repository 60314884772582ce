/*
 * Draws an icon beside a short label and opens the feedback page on a press. Whatever that call
 * returns is dropped, so the button neither waits nor shows progress.
 */
import { SimpleButton } from "@/common/component/customized_button";
import { openFeedbackPage } from "@/common/util/upper_services";
import { Image } from "@/toolkit/image";
import { Row } from "@/toolkit/layout";
import { Text } from "@/toolkit/text";

/** Opens the page for feedback from the bars of others. */
export function WriteFeedbackActionButton() {
  return (
    <SimpleButton minWidth={44} onPressed={() => void openFeedbackPage()}>
      <Row gap={4}>
        <Image name="images/ic_feedback.png" width={16} height={16} />
        <Text size={14}>反馈</Text>
      </Row>
    </SimpleButton>
  );
}
