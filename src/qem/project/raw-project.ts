import { register } from "@/nuvel/core/registry";
import { SERVER_TEXT_IMAGE_PREFIX } from "../records/pictures";

export interface RawProjectData {
  readonly title: string;
  /** Of the pictures and text images that the device keeps, as often as the design shows them. */
  readonly pictureIds: readonly string[];
}

/** Reads a stored project without building its design. */
export class RawProjectAnalyzer {
  static {
    register(this, "qem.project.RawProjectAnalyzer");
  }

  static getProjectData(text: string): RawProjectData {
    const project = JSON.parse(text) as { readonly descriptor?: { readonly name?: string } };
    return { title: project.descriptor?.name ?? "", pictureIds: [...findPictureIds(project)] };
  }
}

type Json = Readonly<Record<string, unknown>>;

function* findPictureIds(value: unknown): Generator<string> {
  if (typeof value !== "object" || value === null) return;
  const { picture, textImageId } = value as Json;
  if (isLocalPicture(picture)) yield String(picture["id"]);
  const isLocalText =
    typeof textImageId === "string" && !textImageId.startsWith(SERVER_TEXT_IMAGE_PREFIX);
  if (isLocalText) yield textImageId;
  for (const member of Object.values(value)) yield* findPictureIds(member);
}

/** Only pictures on a server have a location. */
function isLocalPicture(value: unknown): value is Json {
  return typeof value === "object" && value !== null && "id" in value && !("location" in value);
}
