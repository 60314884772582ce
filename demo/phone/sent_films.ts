import { fileExists, readFile, writeFile } from "./file_store";
import { documents } from "./files";

const pathOf = (videoId: string) => `${documents}/sent_films/${videoId}`;

/** The learners' films that have arrived at the service. One that is sent again keeps its id. */
export const sentFilms = {
  async take(path: string): Promise<string> {
    const name = path.split("/").at(-1) ?? "";
    const videoId = `film-${name.replace(/\.\w+$/, "")}`;
    await writeFile(pathOf(videoId), await readFile(path));
    return videoId;
  },

  async read(videoId: string): Promise<Uint8Array | undefined> {
    return (await fileExists(pathOf(videoId))) ? readFile(pathOf(videoId)) : undefined;
  },
};
