/*
 * Picks real image files through the file input that the simulated host puts into the page. A test
 * starts the picker without awaiting it, chooses the files, and only then awaits the paths;
 * awaiting first would hang, as nobody would have chosen. The pictures are told apart by their
 * sizes.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { imagePickerChannel } from "@/channels/image_picker";
import { ImagePickerPlugin, ImagePickerSource } from "@/common/plugin/image_picker_plugin";
import { files } from "@/toolkit/files";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const picker = ImagePickerPlugin.instance;
let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  // The browser's window would close at once when nobody watches.
  vi.spyOn(HTMLInputElement.prototype, "click").mockImplementation(() => {});
});

/**
 * Draws a real PNG, since the sizes are later read by decoding the picture.
 */
async function photo(width: number, height: number): Promise<File> {
  const canvas = new OffscreenCanvas(width, height);
  canvas.getContext("2d")?.fillRect(0, 0, width, height);
  return new File([await canvas.convertToBlob()], "photo.png", { type: "image/png" });
}

async function choose(...photos: File[]): Promise<void> {
  // The input appears some time after the picker was called, so it is polled for.
  await expect.poll(() => document.querySelector("input[type=file]")).not.toBeNull();
  await userEvent.upload(document.querySelector("input[type=file]")!, photos);
}

async function sizeOf(path: string): Promise<[number, number]> {
  const picture = await createImageBitmap(new Blob([new Uint8Array(await files.readBytes(path))]));
  return [picture.width, picture.height];
}

test("a photo from the gallery is scaled down to the asked size", async () => {
  const source = ImagePickerSource.gallery;
  const picked = picker.pickImageUsingSystemPicker({ source, maxWidth: 400, maxHeight: 400 });
  await choose(await photo(1200, 900));
  // 1200 by 900 has to fit into 400 by 400. The width needs the stronger reduction, 400 / 1200 =
  // 1/3, and the height follows it: 900 / 3 = 300.
  expect(await sizeOf((await picked)!)).toEqual([400, 300]);
  // The enum goes to the host as its number, and gallery is the second member, so 1.
  expect(phone.calls[0]?.args).toEqual({ source: 1, maxWidth: 400, maxHeight: 400 });
});

test("several photos come in their order, and no more than asked for", async () => {
  const picked = picker.pickImage({ allowTakePhoto: false, maxImagesCount: 2 });
  // Three are chosen where two are allowed; the widths 30 and 40 show that the first two stay, in
  // order.
  await choose(await photo(30, 20), await photo(40, 20), await photo(50, 20));
  expect(await Promise.all((await picked)!.map(sizeOf))).toEqual([
    [30, 20],
    [40, 20],
  ]);

  phone.answer(imagePickerChannel.name, "pickImage", null);
  expect(await picker.pickImage({ allowTakePhoto: false, maxImagesCount: 2 })).toBeNull();
  // One entry without a path spoils the whole answer, whereas no list at all, as above, gives
  // null.
  phone.answer(imagePickerChannel.name, "pickImage", ["/temporary/photo.jpg", null]);
  const broken = picker.pickImage({ allowTakePhoto: false, maxImagesCount: 2 });
  await expect(broken).rejects.toThrow(TypeError);
});
