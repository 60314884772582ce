/*
 * Shows up to three attached pictures in a row, with a tile that adds more while there is room.
 * The parent owns the list: adding and deleting both hand a new array to onChanged, and the row
 * changes when it comes back through the props. An added picture passes the permission check
 * first, then the guard against a second picker, then the picker itself.
 */
import { FeedbackAttachedImageWidget } from "@/common/component/feedback_attached_image_widget";
import { ImagePickerPlugin } from "@/common/plugin/image_picker_plugin";
import { oneAtATime } from "@/common/util/one_at_a_time";
import { executeWithPermission } from "@/common/util/permission_guards";
import { Image } from "@/toolkit/image";
import { Box, Row } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { textOf } from "@/toolkit/text_of";

interface AttachedImagesProps {
  /** The paths of the pictures. */
  images: readonly string[];
  onChanged: (images: readonly string[]) => void;
  log?: (text: string) => void;
  logError?: (text: string) => void;
}

const mostImages = 3;
const spacing = 8;
/** Beside the row, on both sides together. */
const insets = 30;

/** The pictures that go with a message, and a way to more of them. */
export class AttachedImages extends State<AttachedImagesProps> {
  private readonly once = oneAtATime();

  private selectImage(): void {
    executeWithPermission({
      permission: "photos",
      executeCallback: () => void this.once(() => this.addImages()),
    });
  }

  private async addImages(): Promise<void> {
    const { log, logError } = this.props;
    try {
      log?.("添加图片");
      const paths = await ImagePickerPlugin.instance.pickImage({
        allowTakePhoto: false,
        maxImagesCount: mostImages - this.props.images.length,
      });
      // The picker may answer without paths, or after the view is gone; the list then stays as it
      // is.
      if (!paths || !this.mounted) return;
      log?.(`选择了${paths.length}张图`);
      // The props are read again, since they may have changed while the picker was open. The cut
      // keeps the limit: 2 present and 2 chosen give 3.
      this.props.onChanged([...this.props.images, ...paths].slice(0, mostImages));
    } catch (error) {
      logError?.(`选择图片失败: ${textOf(error)}`);
    }
  }

  private readonly deleteImage = (index: number): void => {
    const { images, onChanged, log } = this.props;
    log?.(`删除第${index + 1}图`);
    // Compares places and not paths, so only one goes when a path is there twice.
    onChanged(images.filter((_, other) => other !== index));
  };

  protected build() {
    const { images } = this.props;
    // A screen 375 wide gives (375 - 16 - 30 - 9) / 3, about 106.7.
    const size = (this.context.screen.width - 2 * spacing - insets - 9) / mostImages;
    return (
      <Row height={size + 8} cross="end" gap={spacing}>
        {images.map((file, index) => (
          <FeedbackAttachedImageWidget
            key={`${index} ${file}`}
            file={file}
            index={index}
            size={size}
            deleteCallback={this.deleteImage}
          />
        ))}
        {images.length < mostImages && (
          <Tap label="添加图片" color={0xfff6f6f6} radius={3} onTap={() => this.selectImage()}>
            <Box width={size} height={size} align="center">
              <Image name="images/ic_add_attached_image.png" width={38} height={38} />
            </Box>
          </Tap>
        )}
      </Row>
    );
  }
}
