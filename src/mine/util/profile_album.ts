import type { User } from "@/common/model/user";
import { AuditStatus } from "@/common/model/user";
import { uploadImage } from "@/common/util/image_uploader";

export interface AlbumChanges {
  avatarUrl?: string;
  pictures?: string[];
}

/** The photos of a profile while they are edited: the avatar, then the others. */
export class ProfileAlbum {
  /** Addresses, and the paths of photos that were added here. */
  items: string[] = [];
  refused: string[] = [];
  private avatar: string | undefined;
  private pictures: string[] = [];
  private readonly uploads = new Map<string, Promise<string | undefined>>();

  private get stored(): string[] {
    return this.avatar === undefined ? this.pictures : [this.avatar, ...this.pictures];
  }

  get isChanged(): boolean {
    return !isSame(this.items, this.stored);
  }

  /** Takes over what the service has, but not in place of what the learner has changed. */
  refresh(user: User | null): void {
    const { isChanged } = this;
    const pictures = user?.pictures ?? [];
    this.avatar = user && !user.isDefaultAvatar ? user.avatar : undefined;
    this.pictures = pictures.flatMap(({ url }) => (url ? [url] : []));
    this.refused = pictures.flatMap(({ url, auditStatus }) =>
      url && auditStatus === AuditStatus.fail ? [url] : [],
    );
    if (!isChanged) this.items = this.stored;
  }

  /** Puts a photo in the place of another, or at the end. Its upload begins at once. */
  put(path: string, index: number): void {
    const upload = uploadImage(path, { isAvatar: index === 0 });
    this.uploads.set(
      path,
      upload.then(({ url }) => url),
    );
    this.items = this.items.toSpliced(index, 1, path);
  }

  remove(index: number): void {
    this.items = this.items.toSpliced(index, 1);
  }

  /** What is to be saved, once all is uploaded; null when a photo could not be. */
  async changes(): Promise<AlbumChanges | null> {
    if (!this.isChanged) return {};
    const items = [...this.items];
    const urls = await Promise.all(items.map((item) => this.uploads.get(item) ?? item));
    const addresses = urls.filter((url) => url !== undefined);
    if (addresses.length < items.length) {
      // The next attempt begins anew.
      for (const [index, item] of items.entries()) if (!urls[index]) this.put(item, index);
      return null;
    }
    const [avatarUrl, ...pictures] = addresses;
    return {
      ...(avatarUrl !== undefined && avatarUrl !== this.avatar && { avatarUrl }),
      ...(!isSame(pictures, this.pictures) && { pictures }),
    };
  }
}

function isSame(one: readonly string[], other: readonly string[]): boolean {
  return one.length === other.length && one.every((item, index) => item === other[index]);
}
