import { imagePickerChannel } from "@/channels/image_picker";
import { writeFile } from "./file_store";
import { temporary } from "./files";
import type { Phone } from "./host";

interface Limits {
  maxWidth?: number | null;
  maxHeight?: number | null;
}

/** The browser's own window for choosing files. */
export function serveImagePicker(phone: Phone): void {
  phone.serve(imagePickerChannel, {
    pickImage: async ({ maxImagesCount }) => {
      const files = await chooseFiles({ multiple: maxImagesCount > 1 });
      return Promise.all(files.slice(0, maxImagesCount).map((file) => keep(file)));
    },
    pickImageUsingSystemPicker: async ({ source, ...limits }) => {
      const [file] = await chooseFiles(source === 0 ? { capture: "environment" } : {});
      return file ? keep(file, limits) : null;
    },
  });
}

function chooseFiles(options: { multiple?: boolean; capture?: string }): Promise<File[]> {
  const input = document.createElement("input");
  Object.assign(input, { type: "file", accept: "image/*", hidden: true, ...options });
  document.body.append(input);
  return new Promise((resolve) => {
    const end = () => {
      input.remove();
      resolve([...(input.files ?? [])]);
    };
    input.addEventListener("change", end);
    input.addEventListener("cancel", end);
    input.click();
  });
}

/** Stores the picture, scaled down where it is too large, and answers its path. */
async function keep(file: File, { maxWidth, maxHeight }: Limits = {}): Promise<string> {
  const picture = await createImageBitmap(file);
  const { width, height } = picture;
  const scale = Math.min(1, (maxWidth ?? width) / width, (maxHeight ?? height) / height);
  const canvas = new OffscreenCanvas(Math.round(width * scale), Math.round(height * scale));
  canvas.getContext("2d")?.drawImage(picture, 0, 0, canvas.width, canvas.height);
  const scaled = await canvas.convertToBlob({ type: "image/jpeg", quality: 0.9 });
  const path = `${temporary}/picked/${crypto.randomUUID()}.jpg`;
  await writeFile(path, new Uint8Array(await scaled.arrayBuffer()));
  return path;
}
