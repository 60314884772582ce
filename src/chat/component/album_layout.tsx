/*
 * Lays photos out in a square, the first one large and the rest small, and lets a held photo be
 * dragged to another place. A press starts a timer; when it fires, `order` becomes a working copy
 * of the paths and `dragged` marks the place in hand. Moves rearrange that copy, and the release
 * hands it to the parent through `onOrderChanged`. Between drags the props alone decide what
 * shows, so the parent must pass the new paths back for them to stay.
 */
import { createRef, type PointerEvent, type ReactNode, type SyntheticEvent } from "react";
import { CustomActivityIndicator } from "@/common/component/custom_activity_indicator";
import { pale } from "@/common/constant/colors";
import { AdvancedImage } from "@/packages/zr_image/advanced_image";
import { fileUrl } from "@/packages/zr_image/advanced_image_provider";
import { Image } from "@/toolkit/image";
import { Box } from "@/toolkit/layout";
import { platform } from "@/toolkit/platform";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { Timer } from "@/toolkit/timer";
import "@/chat/component/album_layout.css";

interface AlbumLayoutProps {
  /** Addresses, or paths of files, of up to six photos. */
  imagePaths: readonly string[];
  /** Those that may not be shown to others. */
  auditFailedPath: readonly string[];
  /**
   * The height as well, since the album is square.
   */
  width: number;
  /** Between neighbouring photos. */
  space?: number;
  onTap: (index: number) => void;
  onAddImageTap: () => void;
  /**
   * Told after each release of a held photo, even when the order is unchanged.
   */
  onOrderChanged: (paths: string[]) => void;
}

const slots = 6;
const holdTime = 500;
/**
 * How far, in CSS pixels, the finger may stray before the hold is given up.
 */
const slop = 18;

interface Photo {
  path: string;
  index: number;
  key: string;
}

interface Slot {
  left: number;
  top: number;
  size: number;
}

/** A large photo and five small ones around it. Each can be held and dragged to another place. */
export class AlbumLayout extends State<AlbumLayoutProps> {
  private readonly album = createRef<HTMLDivElement>();
  private readonly inHand = createRef<HTMLDivElement>();
  /**
   * Counts only while `dragged` is set; `take` fills it anew for each drag.
   */
  private order: string[] = [];
  /** The place of the photo in hand. */
  private dragged: number | undefined;
  /**
   * Where the finger came down until the photo is taken, then where it is now. Events of other
   * pointers are told apart by `id`.
   */
  private finger = { id: -1, x: 0, y: 0 };
  private hold: Timer | undefined;
  /** Until the next touch: the browser may make a click of the release. */
  private isReleased = false;

  /**
   * Three small photos and two gaps fill a side: a width of 300 with gaps of 2 gives 296 / 3,
   * about 98.67.
   */
  private get smallSize(): number {
    const { width, space = 2 } = this.props;
    return (width - 2 * space) / 3;
  }

  private slotOf(index: number): Slot {
    const small = this.smallSize;
    const step = small + (this.props.space ?? 2);
    // Column and row in a grid of three: the large photo covers two by two cells, the others run
    // down the right side and back along the bottom. At a width of 300 the step is about 100.67,
    // so index 3 lies at 201.33 both ways and the large photo measures 199.33.
    const [column = 0, row = 0] = [[], [2, 0], [2, 1], [2, 2], [1, 2], [0, 2]][index] ?? [];
    return { left: column * step, top: row * step, size: index === 0 ? small + step : small };
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Once a photo is in hand the page must not scroll.
    this.album.current?.addEventListener(
      "touchmove",
      (event) => {
        // React attaches its own touchmove listeners as passive, and those cannot cancel
        // scrolling.
        if (this.dragged !== undefined && event.cancelable) event.preventDefault();
      },
      { passive: false },
    );
  }

  protected override dispose(): void {
    // A hold still running would otherwise call `take` after the album has gone.
    this.hold?.cancel();
  }

  private press(event: PointerEvent, index: number): void {
    // While a photo is in hand, further presses are ignored. Before that, a second finger replaces
    // the first and restarts the hold.
    if (event.button !== 0 || this.dragged !== undefined) return;
    this.isReleased = false;
    this.finger = { id: event.pointerId, x: event.clientX, y: event.clientY };
    this.hold?.cancel();
    this.hold = Timer.once(holdTime, () => this.take(index));
  }

  private take(index: number): void {
    platform.haptic("longPress");
    // From here on the album receives the moves and the release even when the finger leaves it.
    this.album.current?.setPointerCapture(this.finger.id);
    this.setState(() => {
      // A copy, because the props must not change during the drag. Paths that the parent passes
      // meanwhile are not shown until the release.
      this.order = [...this.props.imagePaths];
      this.dragged = index;
    });
  }

  private move(event: PointerEvent): void {
    if (event.pointerId !== this.finger.id) return;
    const { clientX: x, clientY: y } = event;
    if (this.dragged === undefined) {
      // Moving 12 across and 15 down is about 19.2, more than the slop, so it counts as a scroll
      // and not as a hold.
      if (Math.hypot(x - this.finger.x, y - this.finger.y) > slop) this.hold?.cancel();
      return;
    }
    this.finger = { ...this.finger, x, y };
    // Set directly on the element, so the picture follows the finger without a render; `build`
    // computes the same transform from `finger`.
    if (this.inHand.current) this.inHand.current.style.transform = this.placeInHand();
    const target = this.slotAt(x, y);
    const from = this.dragged;
    if (target === undefined || target === from) return;
    this.setState(() => {
      // `order` and `dragged` change together, or the wrong photo would be in hand at the next
      // move.
      this.order = moved(this.order, from, target);
      this.dragged = target;
    });
  }

  private slotAt(x: number, y: number): number | undefined {
    const { left = 0, top = 0 } = this.album.current?.getBoundingClientRect() ?? {};
    // Looks only at places that hold a photo, so empty places and the gaps between photos are no
    // targets.
    const index = this.order.findIndex((_, each) => {
      const slot = this.slotOf(each);
      const [right, down] = [x - left - slot.left, y - top - slot.top];
      return right >= 0 && right < slot.size && down >= 0 && down < slot.size;
    });
    return index < 0 ? undefined : index;
  }

  /**
   * Serves cancelled pointers too: a drag that the browser breaks off keeps the order reached so
   * far.
   */
  private readonly lift = (event: PointerEvent): void => {
    if (event.pointerId !== this.finger.id) return;
    this.hold?.cancel();
    if (this.dragged === undefined) return;
    this.isReleased = true;
    const { order } = this;
    this.setState(() => (this.dragged = undefined));
    this.props.onOrderChanged(order);
  };

  private readonly click = (event: SyntheticEvent): void => {
    // Runs in the capture phase, so the click is stopped before it gets down to the photo's `Tap`.
    if (this.isReleased) event.stopPropagation();
  };

  private placeInHand(): string {
    const { left = 0, top = 0 } = this.album.current?.getBoundingClientRect() ?? {};
    const half = this.handSize / 2;
    // Centres the picture on the finger, relative to the album. With a size of 86.8 and the finger
    // 150 from the left edge, it starts at 106.6.
    return `translate(${this.finger.x - left - half}px, ${this.finger.y - top - half}px)`;
  }

  private get handSize(): number {
    return 0.88 * this.smallSize;
  }

  protected build(): ReactNode {
    const { width, imagePaths } = this.props;
    // Paths after the sixth are not shown, but stay in the order that the parent is given.
    const paths = (this.dragged === undefined ? imagePaths : this.order).slice(0, slots);
    const inHand = this.dragged === undefined ? undefined : paths[this.dragged];
    return (
      <div
        ref={this.album}
        className="album"
        style={{ width, height: width }}
        onPointerMove={(event) => this.move(event)}
        onPointerUp={this.lift}
        onPointerCancel={this.lift}
        onClickCapture={this.click}
        onContextMenu={(event) => event.preventDefault()}
      >
        {Array.from({ length: slots - paths.length }, (_, each) =>
          this.buildAdd(paths.length + each),
        )}
        {/* In a fixed order, so that each photo glides when its place changes. */}
        {keyed(paths)
          .sort((one, other) => (one.key < other.key ? -1 : 1))
          .map((photo) => this.buildPhoto(photo))}
        {inHand !== undefined && (
          <div ref={this.inHand} className="in-hand" style={{ transform: this.placeInHand() }}>
            {this.buildPicture(inHand, this.handSize)}
          </div>
        )}
      </div>
    );
  }

  private buildAdd(index: number): ReactNode {
    const { left, top, size } = this.slotOf(index);
    const icon = this.smallSize / 3;
    return (
      <Tap
        key={`add ${index}`}
        label="添加照片"
        left={left}
        top={top}
        color={0x4cccd1dd}
        onTap={this.props.onAddImageTap}
      >
        <Box width={size} height={size} align="center">
          <Image name="images/ic_add_attached_image.png" width={icon} height={icon} />
        </Box>
      </Tap>
    );
  }

  private buildPhoto({ path, index, key }: Photo): ReactNode {
    const { left, top, size } = this.slotOf(index);
    return (
      <div
        key={key}
        // The photo in hand stays there unseen: the finger's events go to where it came down.
        className={index === this.dragged ? "photo taken" : "photo"}
        style={{ left, top, width: size, height: size }}
        onPointerDown={(event) => this.press(event, index)}
      >
        <Tap
          label={`第${index + 1}张照片`}
          feedback={false}
          height="100%"
          onTap={() => this.props.onTap(index)}
        >
          {this.buildPicture(path, "100%")}
        </Tap>
      </div>
    );
  }

  private buildPicture(path: string, size: number | string): ReactNode {
    // Compared by path, so both copies of a refused photo are covered.
    const isRefused = this.props.auditFailedPath.includes(path);
    const isRemote = path.startsWith("http");
    return (
      <>
        <AdvancedImage
          url={isRemote ? path : fileUrl(path)}
          width={size}
          height={size}
          fit="cover"
          useNativeDecode
          useFadeAnimation={false}
          placeHolder={isRemote && <Loading />}
        />
        {isRefused && (
          <Box left={0} top={0} width="100%" height="100%" color={0xb3000000} align="center">
            <Text size={14} color={0xffffffff} align="center">
              审核不通过
              <br />
              请更换照片
            </Text>
          </Box>
        )}
      </>
    );
  }
}

/** The same photo may be there twice. */
function keyed(paths: readonly string[]): Photo[] {
  return paths.map((path, index) => {
    // Counts the equal paths before this one: /a, /b, /b get the keys "/a 0", "/b 0" and "/b 1",
    // which React needs to be distinct.
    const copies = paths.slice(0, index).filter((other) => other === path).length;
    return { path, index, key: `${path} ${copies}` };
  });
}

function Loading() {
  return (
    <Box height="100%" color={pale} align="center">
      <CustomActivityIndicator />
    </Box>
  );
}

function moved(paths: readonly string[], from: number, to: number): string[] {
  const changed = [...paths];
  // The inner splice runs first, so `to` counts in the list without the moved photo: a, b, c, d, e
  // from 0 to 3 becomes b, c, d, a, e.
  changed.splice(to, 0, ...changed.splice(from, 1));
  return changed;
}
