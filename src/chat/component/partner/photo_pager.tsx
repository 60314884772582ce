/*
 * Shows a person's pictures in a pager that starts at the index kept in the friend record, and
 * writes each turned page back there. Without pictures just the grey ground remains, which still
 * takes taps.
 */
import type { ReactNode } from "react";
import { FriendPhotoWidget } from "@/im/component/friend_photo_widget";
import type { FriendInfo } from "@/im/model/friend_info";
import { Pager } from "@/toolkit/pager";
import { State } from "@/toolkit/state";

interface PhotoPagerProps {
  friendInfo: FriendInfo;
  /** Told of every photo that the learner turns to; the record knows it too. */
  onPageChanged: () => void;
  onMoved: () => void;
  onTap?: (() => void) | undefined;
}

/** Somebody's photos, beginning with the one that was seen last. */
export class PhotoPager extends State<PhotoPagerProps> {
  /**
   * One function for the life of the state; it reads the props when called, so it follows a new
   * record. An index without a picture draws nothing.
   */
  private readonly buildPhoto = (index: number): ReactNode => {
    const url = this.props.friendInfo.pictures[index];
    return url !== undefined && <FriendPhotoWidget photoUrl={url} />;
  };

  protected build(): ReactNode {
    const { friendInfo, onPageChanged, onMoved, onTap } = this.props;
    const { pictures, pictureIndex } = friendInfo;
    return (
      <div className="fill" style={{ background: "#ededed" }} onClick={onTap}>
        {pictures.length > 0 && (
          <Pager
            initialPage={pictureIndex}
            itemCount={pictures.length}
            itemBuilder={this.buildPhoto}
            onMoved={onMoved}
            onPageChanged={(index) => {
              // Written before the callback, so that a parent that rebuilds in it finds the new
              // index.
              friendInfo.pictureIndex = index;
              onPageChanged();
            }}
          />
        )}
      </div>
    );
  }
}
