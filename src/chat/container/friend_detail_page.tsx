/*
 * Shows one person's photos, details and action buttons, and sends a detail_page event when it is
 * disposed. There are two modes with one layout: from the messages it fetches the person anew and
 * offers a call and a friend request, while over the deck it offers the like and dislike buttons,
 * whose answer becomes the result of the route. The pager and the indicator are both given the
 * same mutable friendInfo, and its pictureIndex is the current photo, so whatever replaces that
 * object has to carry the index over.
 */
import { createRef, type ReactNode } from "react";
import { showChatMoreDialog } from "@/chat/component/call/chat_more_dialog";
import { AsyncMatchButtons } from "@/chat/component/partner/async_match_card";
import { FriendInfoWidget } from "@/chat/component/partner/friend_info_widget";
import { PhotoBrowseIndicator } from "@/chat/component/partner/photo_browse_indicator";
import { photoHeight } from "@/chat/component/partner/photo_card";
import { PhotoPager } from "@/chat/component/partner/photo_pager";
import { startVideoChatByCalling } from "@/chat/util/chat_tools";
import { CustomizedButton } from "@/common/component/customized_button";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
import { dark, white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { onQZEvent } from "@/common/util/applog";
import { FriendManager } from "@/im/manager/friend_manager";
import { UserInfoManager } from "@/im/manager/user_info_manager";
import type { FriendInfo } from "@/im/model/friend_info";
import { Image } from "@/toolkit/image";
import { Box, Row, Stack } from "@/toolkit/layout";
import { ScrollView } from "@/toolkit/scroll_view";
import { Tap } from "@/toolkit/tap";
import { Timer } from "@/toolkit/timer";

interface FriendDetailPageProps {
  friendInfo: FriendInfo;
  /** Whether it was opened from the messages; else it lies over the deck. */
  fromIM?: boolean;
  /**
   * Sent as enter_from in the closing event; "spoken_English" stands in when it is left out.
   */
  enterFrom?: string;
  /** Calls her in place of the page. */
  videoChatTap?: (() => void) | undefined;
}

/**
 * The photo indicator is left out of the first builds and joins them after this delay.
 */
const indicatorPause = 500;

/**
 * Somebody's profile. Over the deck it is closed with whether the learner likes her, and anywhere
 * with false once she has been blocked.
 */
export class FriendDetailPage extends SafeState<FriendDetailPageProps> {
  private readonly photos = createRef<HTMLDivElement>();
  /**
   * Starts as the caller's own object, not a copy, so a write to pictureIndex reaches the caller
   * until updateUserInfo puts a fetched object in its place.
   */
  private friendInfo = this.props.friendInfo;
  private indicatorVisible = false;
  /**
   * Kept as the text that the event carries. It turns to "yes" on the pager's first onMoved and
   * does not go back.
   */
  private isViewPhoto = "no";
  /**
   * Guards requestToAddFriend only. No build reads it, so it changes without setState.
   */
  private isAdding = false;

  /**
   * A missing prop counts as opened from the messages, so a page over the deck must be given false
   * explicitly.
   */
  private get fromIM(): boolean {
    return this.props.fromIM ?? true;
  }

  protected override initState(): void {
    super.initState();
    if (this.fromIM) {
      // From the messages the photos start at the first one. Over the deck the index is left
      // alone, so the page begins at the photo that the object already points to.
      this.friendInfo.pictureIndex = 0;
      void this.updateUserInfo();
    }
    this.own(Timer.once(indicatorPause, () => this.setState(() => (this.indicatorVisible = true))));
  }

  protected override dispose(): void {
    // Reads the object held at the end, so the photo count is that of the fetched person if the
    // answer came in time.
    const { userType, pictures } = this.friendInfo;
    onQZEvent("detail_page", {
      extMap: {
        enter_from: this.props.enterFrom ?? "spoken_English",
        user_type: userType,
        photo: pictures.length,
        is_view_photo: this.isViewPhoto,
      },
    });
    super.dispose();
  }

  private async updateUserInfo(): Promise<void> {
    const { friendInfo } = this;
    const fetched = await UserInfoManager.instance.fetchUserInfo(friendInfo.userId);
    // Without an answer the page simply goes on showing what it was opened with.
    if (!fetched) return;
    const last = Math.max(fetched.pictures.length - 1, 0);
    // The old object's index is read after the wait, so a change made meanwhile is kept, then
    // limited to the photos that now exist. Index 4 with 3 fetched photos becomes 2; with none,
    // last is 0 and so is the index.
    fetched.pictureIndex = Math.min(friendInfo.pictureIndex, last);
    this.setState(() => (this.friendInfo = fetched));
  }

  private readonly showMore = (): void => {
    void showChatMoreDialog({
      userId: this.friendInfo.userId,
      enterFrom: "detail_page",
      afterBlockFriend: () => this.context.route?.close(false),
    });
  };

  private readonly requestToAddFriend = async (): Promise<void> => {
    if (this.isAdding) return;
    // Set before the wait, so a second tap during the request sends neither another request nor
    // another event.
    this.isAdding = true;
    const event = { enter_from: "detail_page", action: "add_friend", type: "click" };
    onQZEvent("video_chat_action", { extMap: event });
    const failure = await FriendManager.instance.requestToAddFriend(this.friendInfo.userId);
    this.isAdding = false;
    // A non-empty result is the text of the failure and is shown as it is; anything falsy means
    // the request went out.
    QZToast.showToast(failure || "好友请求已发送");
  };

  private readonly call = (): void => {
    const { videoChatTap } = this.props;
    if (videoChatTap) videoChatTap();
    else void startVideoChatByCalling({ friendInfo: this.friendInfo, enterFrom: "detail_page" });
  };

  /** The photos go at half the speed of the rest. */
  private readonly onScroll = (offset: number): void => {
    if (this.photos.current) {
      // The content moves up by the offset and the photos are pushed down by half of it: at 101.7
      // the shift is 101 / 2 = 50.5px. It is written straight to the element to spare a rebuild
      // for each scroll step, and it outlives rebuilds because the div is given no style prop.
      this.photos.current.style.transform = `translateY(${Math.trunc(offset) / 2}px)`;
    }
  };

  protected build(): ReactNode {
    // The bottom inset enters both the buttons' position and the spacer that ends the scrolled
    // content. From the messages the buttons reach 36 + 52 = 88 above the inset, so the spacer of
    // 110 lets the last line scroll clear of them. The close button gives the route no value,
    // which keeps it apart from a dislike, which gives false.
    const { padding } = this.context.screen;
    return (
      <Stack height="100%" color={white}>
        <ScrollView height="100%" onScroll={this.onScroll}>
          {this.buildPhotos()}
          <Box padding={{ horizontal: 16, top: 24 }}>
            <FriendInfoWidget friendInfo={this.friendInfo} textColor={dark} inMatchCard={false} />
          </Box>
          <Box height={110 + padding.bottom} />
        </ScrollView>
        <Box left={0} right={0} top={padding.top}>
          <Row main="between" padding={{ horizontal: 6 }}>
            <Tap padding={10} label="关闭" onTap={() => this.context.route?.close()}>
              <Image name="images/chat/ic_close_shadow.png" width={18} />
            </Tap>
            <Tap padding={10} label="更多" onTap={this.showMore}>
              <Image name="images/chat/ic_more_shadow.png" width={24} />
            </Tap>
          </Row>
        </Box>
        <Box left={0} right={0} bottom={padding.bottom + (this.fromIM ? 36 : 18)}>
          {this.fromIM ? (
            this.buildIMButtons()
          ) : (
            <AsyncMatchButtons onLikeOrDislikeTap={(like) => this.context.route?.close(like)} />
          )}
        </Box>
      </Stack>
    );
  }

  private buildPhotos(): ReactNode {
    // The pager is keyed by its photo list: a fetched person with other photos gets a new pager,
    // one with the same photos keeps the present one. The indicator sits inside the moved div, so
    // it travels with the photos. A tap on a photo closes the page only over the deck.
    const { friendInfo, indicatorVisible } = this;
    const { screen } = this.context;
    return (
      <Stack width={screen.width} height={photoHeight(screen)} clip>
        <div ref={this.photos} className="fill">
          <PhotoPager
            key={friendInfo.pictures.join()}
            friendInfo={friendInfo}
            onPageChanged={this.updateUI}
            onMoved={() => (this.isViewPhoto = "yes")}
            onTap={this.fromIM ? undefined : () => this.context.route?.close()}
          />
          {indicatorVisible && (
            <Box left={0} right={0} bottom={20} align="center">
              <PhotoBrowseIndicator
                photoCount={friendInfo.pictures.length}
                currentIndex={friendInfo.pictureIndex}
                rectWidth={12}
                height={4}
                padding={3}
                normalColor={0xfaffffff}
                highlightColor={0xfaf8ca09}
                isRounded={false}
              />
            </Box>
          )}
        </div>
      </Stack>
    );
  }

  private buildIMButtons(): ReactNode {
    // Asked anew at each build. Sending a request does not rebuild the page, so the button for
    // adding her stays until something else does.
    const isFriend = FriendManager.instance.isFriend(this.friendInfo.userId);
    return (
      <Row main="center" gap={28}>
        <ShadowButton title="立刻闪聊" onTap={this.call} />
        {!isFriend && (
          <ShadowButton title="加为好友" onTap={() => void this.requestToAddFriend()} />
        )}
      </Row>
    );
  }
}

/**
 * The radius is half the height of 52, which makes the ends fully round.
 */
function ShadowButton({ title, onTap }: { title: string; onTap: () => void }) {
  return (
    <CustomizedButton
      width={128}
      height={52}
      borderRadius={26}
      buttonColor={white}
      boxShadow={{ color: 0x26000000, blur: 12, y: 2 }}
      title={title}
      titleStyle={{ size: 16, weight: QZFonts.medium, color: dark }}
      onTap={onTap}
    />
  );
}
