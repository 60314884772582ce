import { type DuetRecordEvent, duetRecordChannel, duetRecordEvents } from "@/channels/duet_record";
import { deleteEntry, listFolder, readFile, writeFile } from "./file_store";
import { temporary } from "./files";
import type { Phone } from "./host";
import { LiveCamera } from "./live_camera";

/** Far from the numbers that players get. */
const texture = 900_003;

const folder = `${temporary}/duet`;

/** The path of the film that was recorded last. */
export async function latestFilm(): Promise<string | undefined> {
  const name = (await listFolder(folder)).at(-1);
  return name && `${folder}/${name}`;
}

/** Films the learner with camera and microphone. A film is the learner's alone, without the lesson. */
export function serveDuetRecord(phone: Phone): void {
  const camera = new LiveCamera();
  const preview = document.createElement("video");
  preview.playsInline = true;
  Object.assign(preview.style, { position: "absolute", inset: "0", width: "100%", height: "100%" });
  let recorder: MediaRecorder | undefined;

  const tell = (event: DuetRecordEvent) => phone.emit(duetRecordEvents, event);

  const tellLatest = async (event: "copyDone" | "compileDone") => {
    const path = await latestFilm();
    if (path) tell({ event, path });
  };

  const endPreview = () => {
    URL.revokeObjectURL(preview.src);
    preview.removeAttribute("src");
    preview.remove();
  };
  preview.addEventListener("ended", () => {
    endPreview();
    tell({ event: "previewDone" });
  });

  phone.serve(duetRecordChannel, {
    initDuetView: async () => {
      await camera.start();
      phone.surfaces.textures.set(texture, camera.element);
      phone.surfaces.textures.set("DuetBgView", camera.element);
      tell({ event: "recorderInited" });
      tell({ event: "localViewInited", textureId: texture });
    },
    changeResource: async ({ restartCamera }) => {
      if (restartCamera) await camera.start();
    },
    startRecord: () => {
      if (!camera.stream) throw new Error("The camera is off");
      recorder = new MediaRecorder(camera.stream);
      recorder.addEventListener("dataavailable", async ({ data }) => {
        const ending = data.type.includes("mp4") ? "mp4" : "webm";
        const path = `${folder}/${Date.now()}.${ending}`;
        await writeFile(path, new Uint8Array(await data.arrayBuffer()));
        tell({ event: "recordDone", path });
      });
      recorder.start();
    },
    stopRecord: () => {
      if (recorder?.state === "recording") recorder.stop();
    },
    previewVideo: async () => {
      const path = await latestFilm();
      if (!path) throw new Error("There is no film");
      preview.src = URL.createObjectURL(new Blob([new Uint8Array(await readFile(path))]));
      camera.element.append(preview);
      await preview.play();
    },
    stopPreview: endPreview,
    switchCamera: () => camera.turn(),
    mergeResource: () => tellLatest("compileDone"),
    copyVideoAndAudio: () => tellLatest("copyDone"),
    clearCache: () => deleteEntry(folder),
    clearVideoFragment: async () => {
      const path = await latestFilm();
      if (path) await deleteEntry(path);
    },
    dispose: ({ releaseTexture }) => {
      endPreview();
      camera.stop();
      phone.surfaces.textures.delete("DuetBgView");
      if (releaseTexture) phone.surfaces.textures.delete(texture);
    },
    setEffect: camera.setEffect,
    switchFilter: camera.switchFilter,
    setBeautify: camera.setBeautify,
  });
}
