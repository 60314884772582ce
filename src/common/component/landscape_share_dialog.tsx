/*
 * Slides a list of share targets in over a lesson and shares the lesson through the one that is
 * tapped. The owner shows and hides it through `setVisible`, while a tap beside the panel or a
 * finished share goes through `hide`, which also tells the owner. The content is fetched once
 * ahead and, if that brought no link, again on a tap. A counter of showings ties each tap to the
 * panel it was made on.
 */
import type { ReactNode } from "react";
import { hiddenShareTypes } from "@/common/component/common_share_list_widget";
import { SafeState } from "@/common/component/safe_state";
import { shareDirectly } from "@/common/component/share_buttons";
import { ShareItemView } from "@/common/component/share_item_view";
import { QZToast } from "@/common/component/toast";
import { ShareContentType, ShareManager } from "@/common/manager/share_manager";
import type { CourseDetail } from "@/common/model/course_detail";
import { type ShareItem, shareItems, ShareModel } from "@/common/model/share_model";
import { ShareType } from "@/common/model/share_type";
import { oneAtATime } from "@/common/util/one_at_a_time";
import { commonSlideLeft } from "@/common/util/ui_utils";
import { Animated } from "@/toolkit/animated";
import { AnimationController } from "@/toolkit/animation";
import { Column } from "@/toolkit/layout";
import { Text } from "@/toolkit/text";
import "@/common/component/landscape_share_dialog.css";

interface LandscapeShareDialogProps {
  lessonID: string;
  courseDetail: CourseDetail;
  /** Told each time the panel hides by itself. */
  callback?: () => void;
}

/** The share panel of a lesson that is watched sideways. It is there all the time, mostly hidden. */
export class LandscapeShareDialog extends SafeState<LandscapeShareDialogProps> {
  private animation!: AnimationController;
  /**
   * Lives as long as the panel: `initState` puts the cover picture in, `getShareModel` merges what
   * was fetched, and `share` passes it on.
   */
  private readonly model = new ShareModel();
  /**
   * Empty until the answer arrives, so all targets are listed at first and some may then
   * disappear.
   */
  private hidden: ReadonlySet<ShareType> = new Set();
  private readonly once = oneAtATime();
  private isVisible = false;
  /** Goes up whenever the panel is shown or hidden. */
  private turn = 0;

  protected override initState(): void {
    super.initState();
    this.model.imgUrl = this.props.courseDetail.course?.coverImage;
    this.animation = this.own(new AnimationController({ duration: 300 }));
    void hiddenShareTypes().then((hidden) => this.setState(() => (this.hidden = hidden)));
    // Fetched before anyone taps, so that a share can usually start at once. A failure here is not
    // final, as `share` asks again while there is no link.
    void this.getShareModel();
  }

  /**
   * For the owner, which is not told through `callback` of a change it made itself. A call that
   * changes nothing returns early; otherwise it would restart the slide and raise `turn`, which
   * would cancel a waiting tap.
   */
  setVisible(isVisible: boolean): void {
    if (isVisible === this.isVisible) return;
    this.turn++;
    this.setState(() => (this.isVisible = isVisible));
    void (isVisible ? this.animation.forward({ from: 0 }) : this.animation.reverse());
  }

  /**
   * The way the panel closes by itself. As it returns when the panel is already hidden, a tap
   * beside it during a share and the end of that share lead to one callback, not two.
   */
  private hide(): void {
    if (!this.mounted || !this.isVisible) return;
    this.setVisible(false);
    this.props.callback?.();
  }

  /**
   * Tells whether there is content now. On null the model stays as it was, a toast says so, and
   * the caller has to stop.
   */
  private async getShareModel(): Promise<boolean> {
    const { lessonID: lessonId, courseDetail } = this.props;
    const { classing: shareContentType } = ShareContentType;
    const courseId = courseDetail.course?.id;
    const wanted = { shareContentType, lessonId, courseId };
    const fetched = await ShareManager.instance.getCourseShareModel(wanted);
    if (fetched) this.model.copyWith(fetched);
    else QZToast.showToast("分享链接获取失败");
    return fetched !== null;
  }

  private async share(item: ShareItem): Promise<void> {
    // Noted before the wait below. A tap at turn 1 whose panel is hidden and shown again meanwhile
    // finds 3 and gives up.
    const { turn } = this;
    // Returns without hiding when the content cannot be had, so the panel stays open for another
    // try.
    if (this.model.targetUrl === undefined && !(await this.getShareModel())) return;
    // A tap ends with its panel: the lesson may go on by now.
    if (!this.mounted || turn !== this.turn) return;
    if (item.shareType === ShareType.copy) {
      await ShareManager.instance.share({ shareItem: item, shareModel: this.model });
    } else {
      await shareDirectly(item, this.model);
    }
    // The share was awaited, so the page may be gone by now; `hide` checks `mounted` again for
    // that reason.
    this.hide();
  }

  protected build(): ReactNode {
    // The tree is kept while hidden so that the slide out can still be seen; `inert` keeps taps
    // and focus off it from the moment it starts to close.
    return (
      <div className="landscape-share" inert={!this.isVisible}>
        {this.isVisible && <div className="fill" onClick={() => this.hide()} />}
        <Animated by={this.animation} className="panel" style={commonSlideLeft}>
          <Column height="100%" main="center">
            <Text color={0xffffffff} size={17} weight={700}>
              分享到
            </Text>
            <div className="targets">
              {[...shareItems.values()]
                .filter((item) => !this.hidden.has(item.shareType))
                .map((item) => (
                  <ShareItemView
                    key={item.shareType}
                    item={item}
                    size={44}
                    gap={8}
                    textStyle={{ color: 0xffffffff, size: 11 }}
                    onTap={() => void this.once(() => this.share(item))}
                  />
                ))}
            </div>
          </Column>
        </Animated>
      </div>
    );
  }
}
