import { expect, test } from "vitest";
import { FeedbackItem } from "@/mine/model/feedback_item";

const pub_date = "1583370307";
const one = { image_url: "https://a.example/1", image_width: 30, image_height: 20 };
const two = { image_url: "https://a.example/2" };
const shownOne = { url: one.image_url, width: 30, height: 20 };
const shownTwo = { url: two.image_url, width: undefined, height: undefined };

test.each([
  { name: "none", json: { multi_image: 0 }, pictures: [] },
  { name: "its own", json: { multi_image: 0, ...one, image_list: [two] }, pictures: [shownOne] },
  {
    name: "a list",
    json: { multi_image: 1, image_list: [one, two] },
    pictures: [shownOne, shownTwo],
  },
  { name: "its own without a list", json: { multi_image: 1, ...two }, pictures: [shownTwo] },
])("an entry shows $name of its pictures", ({ json, pictures }) => {
  expect(FeedbackItem.fromJson({ pub_date, ...json })?.pictures).toEqual(pictures);
});
