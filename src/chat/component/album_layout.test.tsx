/*
 * Drags and taps photos on the real layout and checks which places they take and which taps get
 * through. `Album` plays the parent: it passes `paths` down and stores each new order there, so
 * the outcome is read from `paths` and `taps`. `showAlbum` must come first in a test, since it
 * fills both before the build.
 */
import { beforeEach, expect, test } from "vitest";
import { AlbumLayout } from "@/chat/component/album_layout";
import { buttonOf } from "@/main/testing_home";
import { State } from "@/toolkit/state";
import { showApp } from "@/toolkit/testing";
import { drag, tapAt } from "@/toolkit/testing_touch";
import { startPhone } from "../../../demo/phone/phone";

let paths: string[];
/**
 * Indexes of the tapped photos; -1 is a tap on an empty place.
 */
let taps: number[];

class Album extends State {
  protected build() {
    return (
      <AlbumLayout
        width={300}
        imagePaths={paths}
        auditFailedPath={["/c"]}
        onTap={(index) => taps.push(index)}
        onAddImageTap={() => taps.push(-1)}
        onOrderChanged={(order) => this.setState(() => (paths = order))}
      />
    );
  }
}

beforeEach(async () => {
  await startPhone({ frame: false });
});

async function showAlbum(...photos: string[]): Promise<HTMLElement> {
  paths = photos;
  taps = [];
  return (await showApp(<Album />)).screen;
}

/** The middle of a place that holds a photo. */
function middle(screen: HTMLElement, place: number): readonly [number, number] {
  const photo = buttonOf(screen, `第${place + 1}张照片`).getBoundingClientRect();
  return [photo.left + photo.width / 2, photo.top + photo.height / 2];
}

test("a dragged photo takes the place it is held over, and those between move up", async () => {
  const screen = await showAlbum("/a", "/b", "/c", "/d", "/e");
  await drag(middle(screen, 0), middle(screen, 3), { press: 600 });
  // Fixes /b first, /a fourth and /e last, and leaves open the order of the two between.
  expect(paths.join("")).toMatch(/^\/b.*\/a\/e$/);
  expect(buttonOf(screen, `第${paths.indexOf("/c") + 1}张照片`).textContent).toContain(
    "审核不通过",
  );
  expect(taps).toEqual([]);
});

test("a photo that is there twice has two places, and either can be dragged", async () => {
  const screen = await showAlbum("/a", "/b", "/b");
  expect(screen.querySelectorAll('[aria-label$="张照片"]')).toHaveLength(3);
  await drag(middle(screen, 2), middle(screen, 0), { press: 600 });
  expect(paths).toEqual(["/b", "/a", "/b"]);
});

test("a photo that was held and let go is not tapped", async () => {
  const screen = await showAlbum("/a", "/b");
  const photo = buttonOf(screen, "第2张照片");
  const [x, y] = middle(screen, 1);
  // A press of 600 outlasts the layout's hold of 500, so the photo is picked up without moving.
  await drag([x, y], [x, y], { press: 600, duration: 1 });
  // Some browsers make a click of it.
  photo.click();
  expect(taps).toEqual([]);
  // A fresh press ends the blocking of clicks, so this tap counts.
  await tapAt([x, y]);
  expect(taps).toEqual([1]);
});
