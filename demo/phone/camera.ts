/*
 * Offers the app a view named "camera" that shows the computer's camera in a video element.
 */
import type { Phone } from "./phone";
import { stopStream } from "./stop_stream";
import type { SurfaceView } from "./surfaces";

export function serveCamera(phone: Phone): void {
  phone.surfaces.views.set("camera", showCamera);
}

/** The front camera, mirrored as one knows oneself. */
function showCamera(): SurfaceView {
  const video = document.createElement("video");
  video.muted = true;
  video.autoplay = true;
  video.playsInline = true;
  Object.assign(video.style, {
    objectFit: "cover",
    transform: "scaleX(-1)",
    background: "#202020",
  });
  // Opening the camera can take longer than the view lives. If `close` comes first it finds no
  // stream to stop, so `start` looks at this flag and stops the late one itself.
  let closed = false;

  const start = async () => {
    const picture = await navigator.mediaDevices.getUserMedia({ video: { facingMode: "user" } });
    video.srcObject = picture;
    if (closed) stopStream(picture);
  };
  // Without a camera or a permission the view stays dark and the app goes on.
  start().catch((error: unknown) => console.warn("The camera shows nothing:", error));

  return {
    element: video,
    close: () => {
      closed = true;
      if (video.srcObject instanceof MediaStream) stopStream(video.srcObject);
    },
  };
}
