/**
 * The address of one of the app's assets by its name: "images/ic_next.png",
 * "assets/lottie/badge.json", or the bare name of a sound, "plan_complete.mp3". Pictures are drawn,
 * so a picture of whatever format is the SVG file of that name.
 */
export function assetAddress(name: string): string {
  const path = name.replace(/^assets\//, "");
  const file = /^[^/]+\.(mp3|wav)$/.test(path) ? `sounds/${path}` : path;
  return import.meta.env.BASE_URL + file.replace(/\.(png|jpe?g)$/, ".svg");
}
