import type { ReactNode, RefObject } from "react";
import { AsyncMatchButtons, AsyncMatchCard } from "@/chat/component/partner/async_match_card";
import { CardMotion } from "@/chat/component/partner/card_motion";
import { photoCard, photoHeight } from "@/chat/component/partner/photo_card";
import { flyPhoto } from "@/chat/component/partner/photo_flight";
import { AsyncMatchManager } from "@/chat/manager/async_match_manager";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { CentredProgress } from "@/common/component/customized_progress_indicator";
import { EmptyDataSetWidget } from "@/common/component/empty_data_set_widget";
import { WriteFeedbackActionButton } from "@/common/component/feedback_button";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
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
import { Box, Column, Stack } from "@/toolkit/layout";
import { Text } from "@/toolkit/text";
import { wait } from "@/toolkit/timer";
import { useViewContext } from "@/toolkit/view_context";

/** Where the learner looks for people to talk to. */
export function AsyncMatchPage() {
  const title = (
    <Stack>
      <Text size={17} weight={600} color={0xff222222}>
        一起练口语
      </Text>
      <Box left="100%" top={5} padding={{ left: 4 }}>
        <Image name="images/chat/ic_test_label.png" width={34} height={16} />
      </Box>
    </Stack>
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

const cardInsets = { left: 16, right: 16, top: 14, bottom: 86 };
const shownCards = 4;
const closingPause = 400;
const elasticPeriod = 0.8;

const swing = (progress: number) =>
  progress === 0 || progress === 1
    ? progress
    : 1 +
      2 ** (-10 * progress) *
        Math.sin(((progress - elasticPeriod / 4) * 2 * Math.PI) / elasticPeriod);

/** The deck: the card on top is thrown to the right by who likes it, to the left by who does not. */
class AsyncMatchLayout extends SafeState {
  private readonly manager = new AsyncMatchManager({
    onChanged: () => this.onChanged(),
    onMatch: (friend) => this.celebrate(friend),
  });
  private readonly entrance = this.own(new AnimationController({ duration: 500 }));
  private readonly card = new CardMotion(
    this.own(new AnimationController()),
    this.own(new AnimationController({ duration: 200 })),
  );
  /** Whose card is under the finger. */
  private held: FriendInfo | undefined;
  /** Whether the learner may choose; asked anew at every touch. */
  private allowed: Promise<boolean> | undefined;
  private isAsking = false;
  /** Who likes the learner, too, and is shown once nothing lies over the deck. */
  private match: FriendInfo | undefined;

  protected override initState(): void {
    super.initState();
    this.whenNetworkConnected(() => {
      if (this.manager.cardList.length === 0) void this.manager.loadData();
    });
    void this.manager.loadData();
  }

  protected override dispose(): void {
    this.manager.dispose();
    super.dispose();
  }

  protected override frontChanged(isFront: boolean): void {
    if (isFront && this.match) this.celebrate(this.match);
  }

  private celebrate(friendInfo: FriendInfo): void {
    // She has left the deck, perhaps for a lesson or a call.
    if (!this.mounted) return QZToast.showToast(`${friendInfo.nickName} 也喜欢了你`);
    this.match = this.isFront ? undefined : friendInfo;
    if (this.isFront) void openPage(pages.AsyncMatchSuccess({ friendInfo }), { fromBottom: true });
  }

  private onChanged(): void {
    // A card on its way out stays until then: the next one would take its place, and fly.
    if (this.card.isThrowing) return;
    const [top] = this.manager.cardList;
    // Whoever was under the finger has become a friend.
    if (this.held && this.held !== top) this.settle();
    else this.showCards();
    if (top && this.entrance.status === "dismissed") void this.entrance.forward();
  }

  private showCards(): void {
    this.setState();
    afterFrame(() => {
      this.card.place();
      const { offsetWidth = 0, offsetHeight = 0 } = this.card.topCard.current ?? {};
      if (offsetWidth > 0) photoCard.ratio = offsetHeight / offsetWidth;
    });
  }

  private settle(): void {
    this.held = undefined;
    this.card.settle();
    this.showCards();
  }

  private get isReady(): boolean {
    return this.entrance.status === "completed" && !this.card.isThrowing;
  }

  private readonly attach = (element: HTMLDivElement) => {
    return recogniseDrags(element, {
      axis: "both",
      accepts: (event) => {
        this.touch(event);
        return true;
      },
      onUpdate: (way) => {
        if (this.held) this.card.moveBy(way);
      },
      onEnd: ({ x: speed }) => {
        const { held } = this;
        if (!held) return;
        if (this.card.isThrownAt(speed)) void this.throwCard(held, undefined);
        else void this.card.slideBack().then(() => this.settle());
      },
    });
  };

  private touch(event: PointerEvent): void {
    const [friend] = this.manager.cardList;
    const card = this.card.topCard.current?.getBoundingClientRect();
    this.held = undefined;
    const allowed = this.ask();
    if (!friend || !card || !this.isReady) return;
    const place = {
      x: (event.clientX - card.left) / card.width,
      y: (event.clientY - card.top) / card.height,
    };
    void allowed.then((isAllowed) => {
      const isThere = this.manager.cardList[0] === friend && this.isReady && this.card.isAtRest;
      if (!isAllowed || !isThere) return;
      this.held = friend;
      this.card.grab(place);
    });
  }

  /** A sign-in that is still open is not opened again. */
  private ask(): Promise<boolean> {
    if (this.allowed && this.isAsking) return this.allowed;
    this.isAsking = true;
    this.allowed = this.manager.checkUserStatus().finally(() => (this.isAsking = false));
    return this.allowed;
  }

  /** `fromDetail` is not given for a card that was thrown by hand. */
  private async throwCard(friend: FriendInfo, fromDetail: boolean | undefined): Promise<void> {
    // Whoever was chosen may have gone from the top.
    if (this.manager.cardList[0] === friend) {
      const sliding = this.card.slideOut();
      this.manager.likeOrDislike(friend, this.card.isLike, { fromDetail });
      await sliding;
      this.manager.remove(friend);
    } else {
      await this.card.slideBack();
    }
    this.settle();
  }

  private readonly onLikeOrDislikeTap = async (
    like: boolean,
    { fromDetail = false, friend = this.manager.cardList[0] } = {},
  ): Promise<void> => {
    if (!friend || !this.isReady || this.isAsking) return;
    if (!(await this.ask()) || !this.isReady || this.manager.cardList[0] !== friend) return;
    await this.card.showChoice(like);
    await this.throwCard(friend, fromDetail);
  };

  private async openFriendDetailPage(): Promise<void> {
    const [friend] = this.manager.cardList;
    const card = this.card.topCard.current?.getBoundingClientRect();
    if (!friend || !card || !this.isReady) return;
    // The touch has asked.
    const isAllowed = await (this.allowed ?? this.ask());
    if (!isAllowed || !this.isReady || this.manager.cardList[0] !== friend) return;
    const { screen } = this.context;
    const place = { left: 0, top: 0, width: screen.width, height: photoHeight(screen) };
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
      <div
        ref={this.card.deck}
        style={{ flex: 1, minHeight: 0, overflow: "hidden" }}
        className="stack"
      >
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
          ref={isTop ? this.card.topCard : index === 1 ? this.card.underCard : undefined}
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
              <Stamp ref={this.card.likeStamp} name="like" />
              <Stamp ref={this.card.dislikeStamp} name="dislike" />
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
