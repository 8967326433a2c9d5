import { fromBase64, toBase64 } from "./base64";
import { Cancelled } from "./Controls";
import type { Disk } from "./Disk";
import { chooseFiles, saveFile } from "./fileDialogs";
import type { Gallery } from "./Gallery";
import type { StoredPhoto } from "./records";

const EXTENSION = "photoproject";

/** An export is this as JSON. */
interface ExportFile {
  /** Only projects of the newer editors have these two. */
  readonly projectType?: "tenzo";
  readonly id?: string;
  readonly title: string;
  readonly projectJson: string;
  readonly metaJson: string;
  /** Base64 by picture id, or by path in the project store. */
  readonly files: Readonly<Record<string, string>>;
}

export interface ImportedProject extends Omit<ExportFile, "files" | "id"> {
  readonly photos: readonly StoredPhoto[];
  readonly pictureIdMap: Readonly<Record<string, string>>;
}

/** Projects as files that the user takes to another device. */
export class Exports {
  constructor(
    private readonly gallery: Gallery,
    private readonly store: Disk,
  ) {}

  /** Resolves with the name of the file, as does `writeStored`. */
  async write(title: string, projectJson: string, metaJson: string, pictureIds: readonly string[]) {
    return save({ title, projectJson, metaJson, files: await pack(this.gallery.disk, pictureIds) });
  }

  /** A project of the newer editors, with all that their store holds of it. */
  async writeStored(title: string, id: string) {
    const paths = [
      `${id}.json`,
      `${id}/project.json`,
      ...(await this.store.list(`${id}/pictures`)),
    ];
    const files = await pack(this.store, paths);
    return save({ projectType: "tenzo", id, title, projectJson: "", metaJson: "", files });
  }

  /** Lets the user choose an export, and keeps its files for the project of that id. */
  async read(ownerId: string): Promise<ImportedProject> {
    const [file] = await chooseFiles([EXTENSION]);
    if (!file) throw new Cancelled("No export was chosen");
    const { files, id, ...project } = await unpack(file);
    const photos: StoredPhoto[] = [];
    const pictureIdMap: Record<string, string> = {};
    // The description comes last: with it the store counts a project as there.
    for (const [path, content] of files.reverse()) {
      if (id) {
        const renamed = path.endsWith(".json")
          ? (await content.text()).replaceAll(id, ownerId)
          : content;
        await this.store.write(ownerId + path.slice(id.length), renamed);
      } else {
        const photo = await this.gallery.keep(content, ownerId);
        photos.push(
          path.startsWith(".") ? photo : { ...photo, name: path.split("/").at(-1) ?? "" },
        );
        pictureIdMap[path] = photo.id;
      }
    }
    return { ...project, photos, pictureIdMap };
  }
}

async function pack(disk: Disk, paths: readonly string[]): Promise<Record<string, string>> {
  const entries = paths.map(async (path) => [path, await toBase64(await disk.read(path))]);
  return Object.fromEntries(await Promise.all(entries));
}

function save(content: ExportFile): string {
  const name = `${content.title.replace(/[\\/:*?"<>|]/g, "_")}.${EXTENSION}`;
  saveFile(name, new Blob([JSON.stringify(content)]));
  return name;
}

/** All of it is read before anything is kept. */
async function unpack(file: File) {
  try {
    const content: ExportFile = JSON.parse(await file.text());
    const files = Object.entries(content.files).map(
      ([path, text]) => [path, fromBase64(text)] as const,
    );
    const { id } = content;
    const isInside = (path: string) => path.startsWith(`${id}`) && !path.includes("..");
    if (!id) JSON.parse(content.projectJson);
    else if (!files.every(([path]) => isInside(path)))
      throw new Error("A file lies outside the project");
    return { ...content, files };
  } catch (cause) {
    throw new Error(`The export ${file.name} is damaged`, { cause });
  }
}
