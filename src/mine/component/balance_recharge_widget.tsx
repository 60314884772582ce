/*
 * Shows the top-ups in review mode, and below them the terms of the purchase. The products load
 * when the widget starts, and a tap on the button goes through tapPay, which holds a module-wide
 * flag while pay runs. On iOS pay hands over to buy, which asks the store and stops waiting when
 * the learner returns to the app or the time is up; elsewhere it opens a dialog. A store result
 * that comes after the waiting has ended is still told, as long as the same learner is there.
 */
import type { ReactNode } from "react";
import { CustomizedButton } from "@/common/component/customized_button";
import { CustomizedProgressIndicator } from "@/common/component/customized_progress_indicator";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
import { dark, grey } from "@/common/constant/colors";
import { supportAddress } from "@/common/constant/hosts";
import { SettingManager } from "@/common/manager/setting_manager";
import { showPopup } from "@/common/util/dialog_queue";
import { watchLearner } from "@/common/util/learner";
import { ChargeOptionsWidget } from "@/mine/component/charge_options_widget";
import { Alog } from "@/packages/zr_alog/alog";
import { showPurchaseStates } from "@/pay/component/pay_dialog";
import { RechargePayDialog } from "@/pay/component/recharge_pay_dialog";
import type { Product } from "@/pay/model/product";
import { type IAPPayResponse, PayPlugin } from "@/pay/plugin/pay_plugin";
import { outcomeText } from "@/pay/util/outcome_text";
import { getProductsList } from "@/pay/util/pay_http_util";
import { Completer } from "@/toolkit/completer";
import { Box, Row } from "@/toolkit/layout";
import { Live } from "@/toolkit/live";
import { platform } from "@/toolkit/platform";
import { ScrollView } from "@/toolkit/scroll_view";
import { Text } from "@/toolkit/text";
import { Timer } from "@/toolkit/timer";

const tag = "BalancePageTag";
const enterFrom = "mine_banlance";
/**
 * Bounds how long the page waits, not the purchase, which may still end later.
 */
const longestPurchase = 120_000;

/** One top-up at a time, also when the page has been left and opened again meanwhile. */
const isPaying = new Live(false);

/** Tops the balance up, and says what the balance is. */
export class BalanceRechargeWidget extends SafeState {
  /**
   * Undefined means not loaded yet and shows the progress indicator. An empty list shows no
   * options, and both leave the button disabled.
   */
  private products: Product[] | undefined;
  private selectedIndex = 0;

  protected override initState(): void {
    super.initState();
    void this.loadProducts();
  }

  private async loadProducts(): Promise<void> {
    // The callback lets the request find out whether the page is still there. A string is a
    // failure, after which products stays undefined and the indicator remains.
    const products = await getProductsList(() => this.mounted);
    if (typeof products !== "string") this.setState(() => (this.products = products));
  }

  /**
   * Nothing is awaited between the check and the set, so two quick taps cannot both pass. The flag
   * falls in the finally block, since an error in pay would otherwise block top-ups on every later
   * page too.
   */
  private async tapPay(): Promise<void> {
    if (isPaying.value) return;
    isPaying.value = true;
    try {
      await this.pay();
    } finally {
      isPaying.value = false;
    }
  }

  /**
   * Does not settle before the store's waiting or the popup is over, which is what keeps tapPay's
   * flag up. With no products the index 0 finds nothing, and a toast is all that happens.
   */
  private async pay(): Promise<void> {
    const { products = [], selectedIndex } = this;
    const product = products[selectedIndex];
    if (!product) return QZToast.showToast("暂无可充值选项");
    const { name, price = 0 } = product;
    void Alog.info(tag, `购买商品 index = ${selectedIndex} name = ${name} price = ${price}`);
    if (platform.isIOS) return this.buy(product);
    const builder = () => <RechargePayDialog rechargeAmount={price} enterFrom={enterFrom} />;
    await showPopup({ context: this.context, builder });
  }

  private async buy(product: Product): Promise<void> {
    // Has to be taken before the purchase starts, since it is asked when the outcome comes,
    // perhaps much later.
    const isHere = watchLearner();
    const endStates = this.own(showPurchaseStates("请求中..."));
    // The ids of all loaded products go along, not just the chosen one's. Products without an id
    // drop out: "a", undefined and "b" give ["a", "b"].
    const iapIDs = this.products?.flatMap(({ iapId }) => iapId ?? []) ?? [];
    // A rejection becomes an ordinary outcome here, so neither the waiting below nor the late
    // report has to handle an error.
    const purchase = PayPlugin.instance
      .buyIAPProduct({ product, iapIDs, enterFrom })
      .catch((): IAPPayResponse => ({ resultType: "fetch_product_error" }));
    await whileWaiting(purchase);
    endStates();
    // Not awaited, because a store that never answers would then keep tapPay's flag up for good.
    // The states are ended before this, so a late outcome cannot disturb those of a newer
    // purchase.
    void purchase.then((outcome) => isHere() && tellOutcome(outcome));
  }

  protected build(): ReactNode {
    const { products } = this;
    return (
      <ScrollView height="100%">
        {SettingManager.instance.reviewModeEnabled && (
          <>
            <Box padding={{ horizontal: 15, top: 23 }}>
              <Title>选择充值金额</Title>
              <Box height={15} />
              {products ? (
                <ChargeOptionsWidget
                  products={products}
                  selectedIndex={this.selectedIndex}
                  selectedIndexChanged={(index) =>
                    this.setState(() => (this.selectedIndex = index))
                  }
                />
              ) : (
                <Row main="center">
                  <CustomizedProgressIndicator progressColor={0xffd1d1d1} />
                </Row>
              )}
            </Box>
            <Box margin={{ horizontal: 15, top: 30 }}>
              <CustomizedButton.mainYellowStyle
                title="确认充值"
                enabled={Boolean(products?.length) && !isPaying.value}
                onTap={() => void this.tapPay()}
              />
            </Box>
          </>
        )}
        <Box padding={{ horizontal: 15, vertical: 30 }}>
          <Title>{platform.isIOS ? "关于学习币" : "关于余额"}</Title>
          <Box height={9} />
          <Text size={14} color={grey}>
            本课程为付费产品，购买成功后可永久学习课程内容
            <br />
            本课程为虚拟内容服务，购买成功后概不退款
            {!platform.isIOS && (
              <>
                <br />
                {`如有问题，请联系${supportAddress}`}
              </>
            )}
          </Text>
        </Box>
      </ScrollView>
    );
  }
}

/** The store may never answer: whoever comes back to the app, or has waited long, goes on. */
async function whileWaiting(purchase: Promise<unknown>): Promise<void> {
  const hasLeft = new Completer();
  const goOn = () => hasLeft.complete();
  // Going to the background reports false and changes nothing; the return reports true and ends
  // the waiting.
  const stop = platform.isInForeground.listen((isBack) => isBack && goOn());
  const timer = Timer.once(longestPurchase, goOn);
  try {
    // The purchase is not cancelled when the other promise wins. The caller still holds it and can
    // use its result.
    await Promise.race([purchase, hasLeft.promise]);
  } finally {
    // Runs whichever promise came first, so that neither the listener nor the timer outlives the
    // waiting.
    stop();
    timer.cancel();
  }
}

/**
 * A cancelled purchase is passed over in silence. For failures the message comes first, and since
 * || also skips an empty string, a blank message falls back to the text for the result type.
 */
function tellOutcome({ resultType, msg }: IAPPayResponse): void {
  if (resultType === "cancel") return;
  const text = resultType === "success" ? "充值成功" : msg || outcomeText(resultType);
  void Alog.info(tag, `购买结果 ${text}`);
  QZToast.showHud(text, { duration: QZToast.middleShowDuration });
}

function Title({ children }: { children: ReactNode }) {
  return (
    <Text size={15} weight={600} color={dark}>
      {children}
    </Text>
  );
}
