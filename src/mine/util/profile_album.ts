import type { User } from "@/common/model/user";
import { AuditStatus } from "@/common/model/user";
import { uploadImage } from "@/common/util/image_uploader";

interface AlbumChanges {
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
  put(path: string, index = this.items.length): void {
    if (this.items.includes(path)) return;
    void this.upload(path, index);
    const items = [...this.items];
    items.splice(index, 1, path);
    this.items = items;
  }

  remove(index: number): void {
    this.items = this.items.filter((_, each) => each !== index);
  }

  /** What is to be saved, once all is uploaded; null when a photo could not be. */
  async changes(): Promise<AlbumChanges | null> {
    if (!this.isChanged) return {};
    const items = [...this.items];
    const urls = await Promise.all(items.map((item, index) => this.addressOf(item, index)));
    const addresses = urls.filter((url) => url !== undefined);
    if (addresses.length < items.length) return null;
    const [avatarUrl, ...pictures] = addresses;
    return {
      ...(avatarUrl !== undefined && avatarUrl !== this.avatar && { avatarUrl }),
      ...(!isSame(pictures, this.pictures) && { pictures }),
    };
  }

  /** A photo whose upload has failed is sent once more. */
  private async addressOf(item: string, index: number): Promise<string | undefined> {
    if (!this.uploads.has(item)) return item;
    return (await this.uploads.get(item)) ?? this.upload(item, index);
  }

  private upload(path: string, index: number): Promise<string | undefined> {
    const upload = uploadImage(path, { isAvatar: index === 0 }).then(({ url }) => url);
    this.uploads.set(path, upload);
    return upload;
  }
}

function isSame(one: readonly string[], other: readonly string[]): boolean {
  return one.length === other.length && one.every((item, index) => item === other[index]);
}
