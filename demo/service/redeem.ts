import { Hono } from "hono";
import { courseCards } from "./courses";
import { failure, success } from "./envelope";

/** Codes that give a course, by the course's id. */
const codes: Record<string, string> = {
  "MIRE-LO26-COFF-EE12": "12",
  "MIRE-LO26-TRIP-UK11": "11",
};

export const redeem = new Hono().get("/qz_pay/v1/redeem_code_info", (context) => {
  const id = codes[context.req.query("redeem_code") ?? ""];
  const card = courseCards.find((each) => each.id === id);
  if (!card) return failure(context, 1001, "兑换码不存在");
  const { name, cover_image } = card.course;
  return success(context, { course: { course_id: id, name, cover_image } });
});
