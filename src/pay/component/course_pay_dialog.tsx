import type { ReactNode } from "react";
import { grey } from "@/common/constant/colors";
import { SettingManager } from "@/common/manager/setting_manager";
import type { CourseDetail } from "@/common/model/course_detail";
import { NotificationCenter } from "@/common/util/notification_center";
import { yuan } from "@/common/util/number_text";
import { Alog } from "@/packages/zr_alog/alog";
import { AdvancedImage } from "@/packages/zr_image/advanced_image";
import { PayDialog } from "@/pay/component/pay_dialog";
import { exchangeCourse } from "@/pay/manager/course_orders";
import { currencyUnit } from "@/pay/util/currency_unit";
import { PayEventUtil } from "@/pay/util/pay_event_util";
import { getProductsList } from "@/pay/util/pay_http_util";
import { Image } from "@/toolkit/image";
import { Box, Column, Row, Stack } from "@/toolkit/layout";
import { platform } from "@/toolkit/platform";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

interface CoursePayDialogProps {
  courseDetail: CourseDetail;
  price: number;
  enterFrom: string;
}

const coverSize = 108;
const textColor = 0xff222222;

/** Buys a course from the balance. */
export class CoursePayDialog extends PayDialog<CoursePayDialogProps> {
  protected override initState(): void {
    if (platform.isIOS) void this.loadProducts();
    PayEventUtil.clickOrderNow(this.props.enterFrom, this.props.courseDetail);
    super.initState();
  }

  /** Whoever has too little balance then finds the top-ups ready. */
  private async loadProducts(): Promise<void> {
    const products = await getProductsList();
    if (typeof products !== "string") return;
    void Alog.error("QZPay", `fetch products list error: ${products}`);
  }

  private async confirm(): Promise<void> {
    const { courseDetail, price, enterFrom } = this.props;
    const isBought = await exchangeCourse(price, courseDetail.course?.id ?? "", enterFrom);
    const data = isBought ? "exchange_success" : "exchange_fail";
    NotificationCenter.instance.postNotificationWithName("payResult", { data });
    if (isBought) this.showPaySuccessView();
  }

  protected buildPayContent(): ReactNode {
    const price = yuan(this.props.price);
    return (
      <Box
        width={this.context.screen.width}
        color={0xffffffff}
        radius={[16, 16, 0, 0]}
        padding={{ horizontal: 16, bottom: 20 + this.padding.bottom }}
      >
        {this.buildCourse(price)}
        <Row main="between" padding={{ top: 12, bottom: 30 }}>
          <Text size={15} weight={700} color={textColor}>
            余额支付
          </Text>
          <Text size={15} weight={700} color={textColor}>
            {`已抵${platform.isIOS ? `${price}币` : `¥${price}`}`}
          </Text>
        </Row>
        {this.buildPayButton(() => this.confirm())}
      </Box>
    );
  }

  private buildCourse(price: string): ReactNode {
    const { course, lessons = [] } = this.props.courseDetail;
    return (
      <Stack height={92}>
        {this.buildCover()}
        <Column
          height={92}
          cross="stretch"
          main="between"
          padding={{ top: 16 }}
          margin={{ left: 124, right: 42 }}
        >
          <Text size={14} color={textColor} maxLines={2}>
            {course?.name}
          </Text>
          <Row gap={4} cross="baseline">
            <Text size={20} weight={600} color={0xff202020}>
              {price + currencyUnit()}
            </Text>
            <Text size={12} color={grey}>
              {`共${lessons.length}节课`}
            </Text>
          </Row>
        </Column>
        <Tap
          label="关闭"
          right={0}
          top={13}
          width={30}
          height={30}
          onTap={() => void this.context.navigator.maybePop()}
        >
          <Image name="images/ic_dialog_close.png" width={30} height={30} />
        </Tap>
      </Stack>
    );
  }

  private buildCover(): ReactNode {
    const { course, purchasedNumber = 0 } = this.props.courseDetail;
    return (
      <Box
        left={0}
        top={-16}
        width={coverSize}
        height={coverSize}
        radius={8}
        color={0xffffffff}
        shadow={{ color: 0x99ededed, y: 8, blur: 20 }}
        clip
      >
        <AdvancedImage
          url={course?.coverImage}
          width={coverSize}
          height={coverSize}
          fit="cover"
          useNativeDecode={SettingManager.instance.useNativeImageDecoder}
        />
        {purchasedNumber > 0 && (
          <Box
            left={0}
            bottom={0}
            height={16}
            radius={4}
            padding={{ horizontal: 6 }}
            background="linear-gradient(90deg, #ffa009, #ff5d00)"
          >
            <Row gap={1} height={16}>
              <Image name="images/class/ic_course_hot.png" width={14} height={14} />
              <Text size={11} weight={500} color={0xffffffff}>
                {`${purchasedNumber}人已购`}
              </Text>
            </Row>
          </Box>
        )}
      </Box>
    );
  }
}
