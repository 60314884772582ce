/*
 * Describes what is shared and the targets it can go to. A ShareModel is filled by a panel or from
 * the service's JSON, the two can be merged with copyWith, and toMap makes the request for one
 * target, looking up its platform name in shareItems. The target items are plain constants, some
 * with a second look for dark or busy backgrounds.
 */
import type { SharedLink } from "@/channels/service/share";
import type { ShareRequest } from "@/channels/share";
import { hosts } from "@/common/constant/hosts";
import { ShareType } from "@/common/model/share_type";
import { asText, isMap } from "@/toolkit/json";

/**
 * Stands in when a model has no picture, as after fromJson, which sets none.
 */
const defaultPicture = `${hosts.web}/images/share.svg`;

export class ShareModel {
  targetUrl: string | undefined;
  title: string | undefined;
  description: string | undefined;
  /** What the copy target puts on the clipboard. */
  copyLinkText: string | undefined;
  imgUrl: string | undefined;
  path: string | undefined;

  /**
   * Takes data fields only; the methods are left out of the type so that they cannot be
   * overwritten.
   */
  constructor(fields: Partial<Omit<ShareModel, "copyWith" | "toMap">> = {}) {
    Object.assign(this, fields);
  }

  static fromJson(this: void, json: unknown): ShareModel {
    if (!isMap<SharedLink>(json)) return new ShareModel();
    return new ShareModel({
      targetUrl: asText(json.share_url),
      title: asText(json.title),
      description: asText(json.subtitle),
      copyLinkText: asText(json.copy_link_text),
      path: asText(json.miniapp_path),
    });
  }

  /** Takes over all of `other` but its picture. */
  copyWith(other: ShareModel): void {
    // fromJson sets no picture, so copying that field would erase the panel's own. The other
    // fields are copied even when undefined, which clears old values.
    const { imgUrl: _, ...content } = other;
    Object.assign(this, content);
  }

  toMap(type: ShareType): ShareRequest {
    if (this.targetUrl === undefined) throw new Error("Nothing can be shared without a link");
    return {
      title: this.title ?? null,
      description: this.description ?? null,
      targetUrl: `${this.targetUrl}&platform=${shareItems.get(type)?.platform}`,
      imgUrl: this.imgUrl ?? defaultPicture,
      shareType: type,
      path: this.path ?? null,
    };
  }
}

/** A target as the share panels show it. */
export interface ShareItem {
  readonly img: string;
  readonly name: string;
  readonly failText: string;
  readonly notInstallText: string;
  /** Its name in the statistics and in shared links. */
  readonly platform: string;
  readonly shareType: ShareType;
}

export const wechatTimelineItem: ShareItem = {
  img: "images/ic_share_wechat_timeline.png",
  name: "朋友圈",
  failText: "分享失败",
  notInstallText: "您尚未安装微信",
  platform: "wechat_moment",
  shareType: ShareType.wx_timeline,
};

export const wechatItem: ShareItem = {
  img: "images/ic_share_wechat.png",
  name: "微信好友",
  failText: "分享失败",
  notInstallText: "您尚未安装微信",
  platform: "wechat",
  shareType: ShareType.wx,
};

export const qqZoneItem: ShareItem = {
  img: "images/ic_share_qzone.png",
  name: "QQ空间",
  failText: "分享失败",
  notInstallText: "您尚未安装QQ",
  platform: "qq_moment",
  shareType: ShareType.qq_zone,
};

export const qqItem: ShareItem = {
  img: "images/ic_share_qq.png",
  name: "QQ好友",
  failText: "分享失败",
  notInstallText: "您尚未安装QQ",
  platform: "qq",
  shareType: ShareType.qq,
};

export const copyItem: ShareItem = {
  img: "images/ic_share_copy_link.png",
  name: "复制链接",
  failText: "复制失败",
  notInstallText: "",
  platform: "link",
  shareType: ShareType.copy,
};

/**
 * Changes only the picture, so ic_share_qq.png becomes ic_share_qq_shadow.png; a picture of that
 * name must exist. The shareType stays the same, so toMap treats both looks alike. Being a const,
 * it must stand above the items made with it.
 */
const shadowed = (item: ShareItem): ShareItem => ({
  ...item,
  img: item.img.replace(".png", "_shadow.png"),
});

/** For panels over pictures and videos. */
export const wechatTimelineShadowItem = shadowed(wechatTimelineItem);
export const wechatShadowItem = shadowed(wechatItem);
export const qqZoneShadowItem = shadowed(qqZoneItem);
export const qqShadowItem = shadowed(qqItem);

/** All targets, in the order of the panels. */
export const shareItems: ReadonlyMap<ShareType, ShareItem> = new Map(
  [wechatTimelineItem, wechatItem, qqZoneItem, qqItem, copyItem].map((item) => [
    item.shareType,
    item,
  ]),
);
