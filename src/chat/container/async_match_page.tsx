import { createRef, type ReactNode, type RefObject } from "react";
import { AsyncMatchButtons, AsyncMatchCard } from "@/chat/component/partner/async_match_card";
import { photoCard } from "@/chat/component/partner/photo_card";
import { flyPhoto } from "@/chat/component/partner/photo_flight";
import { AsyncMatchManager } from "@/chat/manager/async_match_manager";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { CentredProgress } from "@/common/component/customized_progress_indicator";
import { EmptyDataSetWidget } from "@/common/component/empty_data_set_widget";
import { WriteFeedbackActionButton } from "@/common/component/feedback_button";
import { SafeState } from "@/common/component/safe_state";
import { white } from "@/common/constant/colors";
import { isNetworkNotAvailable } from "@/common/plugin/reachability_plugin";
import { openPage } from "@/common/util/push_page_route";
import type { FriendInfo } from "@/im/model/friend_info";
import { pages } from "@/pages";
import { Animated } from "@/toolkit/animated";
import { AnimationController } from "@/toolkit/animation";
import { recogniseDrags } from "@/toolkit/drag";
import { afterFrame } from "@/toolkit/frame";
import { Image } from "@/toolkit/image";
import { Box, Column, Row } from "@/toolkit/layout";
import { Text } from "@/toolkit/text";
import { wait } from "@/toolkit/timer";
import { useViewContext } from "@/toolkit/view_context";

/** Where the learner looks for people to talk to. */
export function AsyncMatchPage() {
  const title = (
    <Row gap={4}>
      <Text size={17} weight={600} color={0xff222222}>
        一起练口语
      </Text>
      <Image name="images/chat/ic_test_label.png" width={34} height={16} />
    </Row>
  );
  const feedback = (
    <Box padding={{ right: 15 }}>
      <WriteFeedbackActionButton />
    </Box>
  );
  return (
    <Column height="100%" cross="stretch" color={white}>
      <CustomizedAppBar context={useViewContext()} titleView={title} actions={feedback} />
      <AsyncMatchLayout />
    </Column>
  );
}

interface Point {
  x: number;
  y: number;
}

/** Where the finger holds the card, in shares of its size. */
interface Hold extends Point {
  friend: FriendInfo;
}

const origin: Point = { x: 0, y: 0 };
const cardInsets = { left: 16, right: 16, top: 14, bottom: 86 };
const shownCards = 4;
const slideTime = 250;
const flickSpeed = 200;
const farEnough = 0.4;
const closingPause = 400;
const elasticPeriod = 0.8;

const swing = (progress: number) =>
  progress === 0 || progress === 1
    ? progress
    : 1 +
      2 ** (-10 * progress) *
        Math.sin(((progress - elasticPeriod / 4) * 2 * Math.PI) / elasticPeriod);

const clamp = (value: number) => Math.min(Math.max(value, 0), 1);

/** The deck: the card on top is thrown to the right by who likes it, to the left by who does not. */
class AsyncMatchLayout extends SafeState {
  private manager!: AsyncMatchManager;
  private entrance!: AnimationController;
  private slide!: AnimationController;
  private stamp!: AnimationController;
  private readonly deck = createRef<HTMLDivElement>();
  private readonly topCard = createRef<HTMLDivElement>();
  private readonly underCard = createRef<HTMLDivElement>();
  private readonly likeStamp = createRef<HTMLDivElement>();
  private readonly dislikeStamp = createRef<HTMLDivElement>();
  private offset = origin;
  private from = origin;
  private to = origin;
  private hold: Hold | undefined;
  /** Whether the learner may choose; asked anew at every touch. */
  private allowed: Promise<boolean> | undefined;
  private isAsking = false;
  private isThrowing = false;

  protected override initState(): void {
    super.initState();
    this.manager = new AsyncMatchManager(() => this.onChanged());
    this.entrance = this.own(new AnimationController({ duration: 500 }));
    this.slide = this.own(new AnimationController());
    this.stamp = this.own(new AnimationController({ duration: 200 }));
    this.slide.addListener(() => {
      const { from, to } = this;
      const { value } = this.slide;
      this.moveTo({ x: from.x + (to.x - from.x) * value, y: from.y + (to.y - from.y) * value });
    });
    this.stamp.addListener(() => this.place());
    this.whenNetworkConnected(() => {
      if (this.manager.cardList.length === 0) void this.manager.loadData();
    });
    void this.manager.loadData();
  }

  protected override dispose(): void {
    this.manager.dispose();
    super.dispose();
  }

  private onChanged(): void {
    this.showCards();
    const hasCards = this.manager.cardList.length > 0;
    if (hasCards && this.entrance.status === "dismissed") void this.entrance.forward();
  }

  private showCards(): void {
    this.setState();
    afterFrame(() => this.place());
  }

  private get width(): number {
    return this.deck.current?.offsetWidth ?? 1;
  }

  private get isReady(): boolean {
    return this.entrance.status === "completed" && !this.isThrowing;
  }

  // Moving the card on top

  private moveTo(offset: Point): void {
    this.offset = offset;
    this.place();
  }

  /** Puts everything where the card on top has it; builds nothing. */
  private place(): void {
    const { offset, hold, width } = this;
    const rate = offset.x / width;
    const lean = hold ? 1 - 2 * hold.y : 0.6;
    const top = this.topCard.current;
    if (top) {
      top.style.transformOrigin = hold ? `${hold.x * 100}% ${hold.y * 100}%` : "";
      top.style.opacity = "1";
      top.style.transform = `translate(${offset.x}px, ${offset.y}px) rotate(${(rate / 3) * lean}rad)`;
    }
    const under = this.underCard.current;
    if (under) {
      const near = clamp(Math.abs(rate));
      under.style.transform = `scale(${0.9 + 0.1 * near})`;
      under.style.opacity = String(0.6 + 0.4 * near);
    }
    const stamped = this.isThrowing && !hold ? this.stamp.value : 0;
    const show = (stamp: RefObject<HTMLDivElement | null>, side: number) => {
      const opacity = Math.max(this.to.x * side > 0 ? stamped : 0, clamp(8 * rate * side));
      if (stamp.current) stamp.current.style.opacity = String(opacity);
    };
    show(this.likeStamp, 1);
    show(this.dislikeStamp, -1);
  }

  private readonly attach = (element: HTMLDivElement) => {
    return recogniseDrags(element, {
      axis: "both",
      accepts: (event) => {
        this.touch(event);
        return true;
      },
      onUpdate: ({ x, y }) => {
        if (this.hold) this.moveTo({ x: this.offset.x + x, y: this.offset.y + y });
      },
      onEnd: ({ x: speed }) => {
        const { hold, offset } = this;
        if (!hold) return;
        const isThrown =
          offset.x !== 0 &&
          (Math.abs(offset.x) > farEnough * this.width || Math.abs(speed) > flickSpeed);
        if (isThrown) void this.throwCard(hold.friend, undefined);
        else void this.slideBack();
      },
    });
  };

  private touch(event: PointerEvent): void {
    const friend = this.manager.cardList[0];
    const card = this.topCard.current?.getBoundingClientRect();
    this.hold = undefined;
    const allowed = this.ask();
    if (!friend || !card || !this.isReady) return;
    const hold = {
      friend,
      x: (event.clientX - card.left) / card.width,
      y: (event.clientY - card.top) / card.height,
    };
    void allowed.then((isAllowed) => {
      if (isAllowed && this.isReady && this.offset === origin) this.hold = hold;
    });
  }

  /** A sign-in that is still open is not opened again. */
  private ask(): Promise<boolean> {
    if (this.allowed && this.isAsking) return this.allowed;
    this.isAsking = true;
    this.allowed = this.manager.checkUserStatus().finally(() => (this.isAsking = false));
    return this.allowed;
  }

  private async slideBack(): Promise<void> {
    this.isThrowing = true;
    await this.run(origin);
    this.settle();
  }

  /** `fromDetail` is not given for a card that was thrown by hand. */
  private async throwCard(friend: FriendInfo, fromDetail: boolean | undefined): Promise<void> {
    // Whoever was chosen may have gone from the top.
    if (this.manager.cardList[0] !== friend) return this.slideBack();
    this.isThrowing = true;
    const { x, y } = this.offset;
    const end = x < 0 ? -this.width : this.width;
    const sliding = this.run({ x: end, y: (end * y) / x });
    this.manager.likeOrDislike(friend, x > 0, { fromDetail });
    await sliding;
    this.manager.remove(friend);
    this.settle();
  }

  private async run(to: Point): Promise<void> {
    this.from = this.offset;
    this.to = to;
    const way = Math.abs(to.x - this.from.x) || Math.abs(to.y - this.from.y);
    this.slide.duration = Math.floor((slideTime * way) / this.width);
    await this.slide.forward({ from: 0 });
  }

  private settle(): void {
    this.hold = undefined;
    this.isThrowing = false;
    this.from = this.to = origin;
    this.stamp.value = 0;
    this.offset = origin;
    this.showCards();
  }

  // What else chooses

  private readonly onLikeOrDislikeTap = async (
    like: boolean,
    { fromDetail = false, friend = this.manager.cardList[0] } = {},
  ): Promise<void> => {
    if (!friend || !this.isReady || this.isAsking) return;
    if (!(await this.ask()) || !this.isReady || this.manager.cardList[0] !== friend) return;
    this.isThrowing = true;
    this.hold = undefined;
    this.offset = this.to = { x: like ? 1 : -1, y: 0 };
    await this.stamp.forward({ from: 0 });
    await this.throwCard(friend, fromDetail);
  };

  private async openFriendDetailPage(): Promise<void> {
    const friend = this.manager.cardList[0];
    const card = this.topCard.current?.getBoundingClientRect();
    if (!friend || !card || !this.isReady) return;
    // The touch has asked.
    const isAllowed = await (this.allowed ?? this.ask());
    if (!isAllowed || !this.isReady || this.manager.cardList[0] !== friend) return;
    photoCard.ratio = card.height / card.width;
    const { width } = this.context.screen;
    const place = { left: 0, top: 0, width, height: width * photoCard.ratio };
    flyPhoto(this.context, friend.pictures[friend.pictureIndex], card, place);
    const page = pages.FriendDetailPage({ friendInfo: friend, fromIM: false });
    const like = await openPage<boolean>(page, { fromBottom: true });
    this.setState();
    if (like === undefined) return;
    await wait(closingPause);
    await this.onLikeOrDislikeTap(like, { fromDetail: true, friend });
  }

  protected build(): ReactNode {
    const { cardList } = this.manager;
    if (cardList.length === 0) {
      return <div style={{ flex: 1, minHeight: 0 }}>{this.buildLoadingOrRetryView()}</div>;
    }
    return (
      <div ref={this.deck} style={{ flex: 1, minHeight: 0, overflow: "hidden" }} className="stack">
        {cardList.length === 1 && <Box {...cardInsets}>{this.buildLoadingOrRetryView()}</Box>}
        {cardList.slice(0, shownCards).map((friend, index) => (
          <div
            key={friend.userId}
            ref={index === 0 ? this.attach : undefined}
            className="fill"
            style={{
              zIndex: shownCards - index,
              pointerEvents: index === 0 ? "auto" : "none",
              touchAction: "none",
            }}
          >
            {this.buildCard(friend, index)}
          </div>
        ))}
        <Box left={0} right={0} bottom={cardInsets.bottom - 48}>
          <div style={{ position: "relative", zIndex: shownCards + 1 }}>
            <AsyncMatchButtons onLikeOrDislikeTap={(like) => void this.onLikeOrDislikeTap(like)} />
          </div>
        </Box>
      </div>
    );
  }

  /** The cards below the second one are there for their photos. */
  private buildCard(friend: FriendInfo, index: number): ReactNode {
    const turn = index === 0 ? -18 : 18;
    const isTop = index === 0;
    return (
      <Animated
        by={this.entrance}
        className="fill"
        style={(progress) => ({
          transform: `rotate(${turn * (1 - swing(progress))}deg)`,
          transformOrigin: "0 200%",
        })}
      >
        <div
          ref={isTop ? this.topCard : index === 1 ? this.underCard : undefined}
          style={{
            position: "absolute",
            ...cardInsets,
            visibility: index > 1 ? "hidden" : "visible",
          }}
          {...(isTop && { onClick: () => void this.openFriendDetailPage() })}
        >
          <AsyncMatchCard friendInfo={friend} />
          {isTop && (
            <>
              <Stamp ref={this.likeStamp} name="like" />
              <Stamp ref={this.dislikeStamp} name="dislike" />
            </>
          )}
        </div>
      </Animated>
    );
  }

  private buildLoadingOrRetryView(): ReactNode {
    const reload = () => void this.manager.loadData();
    if (this.manager.pageStatus === "loading") return <CentredProgress color={0xffd1d1d1} />;
    if (isNetworkNotAvailable()) return <EmptyDataSetWidget.networkError onPressed={reload} />;
    return (
      <EmptyDataSetWidget.emptyDataAllTouchableWithMessage
        message="暂无数据，点击屏幕刷新"
        onPressed={reload}
      />
    );
  }
}

interface StampProps {
  ref: RefObject<HTMLDivElement | null>;
  name: "like" | "dislike";
}

/** What the learner thinks, pressed on the card while it leaves. */
function Stamp({ ref, name }: StampProps) {
  const isLike = name === "like";
  return (
    <div
      ref={ref}
      style={{
        position: "absolute",
        top: 8,
        [isLike ? "left" : "right"]: 2,
        opacity: 0,
        transformOrigin: isLike ? "top right" : "top left",
        transform: `rotate(${isLike ? -20 : 20}deg)`,
      }}
    >
      <Image name={`images/chat/ic_text_${name}.png`} width={124} />
    </div>
  );
}
