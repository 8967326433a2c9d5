import type { Composition } from "@/composer/composition/Composition";
import { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { pointToLocalFiles, pointToPublishedFiles } from "@/composer/project/definitionLocation";
import { Project, type ProjectJSON } from "@/composer/project/Project";
import { FileNotFoundError } from "@/load-save/errors";
import { isBlobPicture } from "@/load-save/isBlobPicture";
import type { ProjectInfo } from "@/load-save/ProjectInfo";
import type { StorageService } from "@/load-save/StorageService";
import { ContainerPicture } from "@/picture/ContainerPicture";
import { getSource } from "@/picture/HybridPicture";
import type { Picture } from "@/picture/Picture";
import { createTimeUUID } from "@/zirca/uuid";
import {
  explainRefusal,
  ProjectFileCorruptError,
  ProjectFileLoadError,
  ProjectFileSaveError,
} from "./errors";
import { openProjectFile } from "./openProjectFile";
import {
  buildProjectJsonFilename,
  buildProjectPicturesDirName,
  getFileNameFromPath,
} from "./paths";

/** The folder of one project, with its design and its pictures. It needs the design model, so it loads late. */
export class ProjectFolder {
  constructor(
    private readonly storage: StorageService,
    private readonly containerBaseUrl: string,
    private readonly projectId: string,
  ) {}

  /**
   * Copies the pictures into the folder, except those under one of the stored file names, and makes the design
   * use the copies.
   */
  async savePictures(composition: Composition, storedNames: readonly string[] = []): Promise<void> {
    const copies = new Map<string, ContainerPicture>();
    for (const held of getHeldPictures(composition)) {
      const source = getSource(held);
      const isStored =
        source instanceof ContainerPicture &&
        storedNames.includes(getFileNameFromPath(source.getUrl()));
      const copy = isStored
        ? source
        : (copies.get(source.getId()) ?? (await this.convertToNewContainerPicture(source)));
      copies.set(source.getId(), copy);
      if (copy !== held) held.replace(copy);
    }
  }

  /** Files that the design no longer uses stay: an undo or an item in the cart may need them. */
  async updatePictures(composition: Composition): Promise<void> {
    const folder = buildProjectPicturesDirName(this.projectId);
    const entries = await this.storage.listFiles(folder).catch(() => []);
    await this.savePictures(composition, entries.map(getFileNameFromPath));
  }

  async saveComposerProjectFile(project: Project, overwrite: boolean): Promise<void> {
    const json = project.toJSON();
    // The URL of the offline data can differ from run to run.
    pointToPublishedFiles(json.productDefinition);
    const path = buildProjectJsonFilename(this.projectId);
    await openProjectFile(this.storage, path, overwrite).write(JSON.stringify(json));
  }

  async loadCompositionCartItem(
    info: ProjectInfo,
    product: qem.portfolio.Product,
  ): Promise<CompositionCartItem> {
    const project = await this.loadComposerProject();
    // After a save that was cut off between the two files, the design is newer than its description.
    const options = { ...info.productOptions, ...project.getOptions() };
    return new CompositionCartItem(0, product, 1, options, project, info.thumbnailDataUrl);
  }

  /** Whether the item's design shows a picture of this folder. */
  isUsedBy(item: qem.cart.CartItem): boolean {
    if (!(item instanceof CompositionCartItem)) return false;
    const folder = `/${buildProjectPicturesDirName(this.projectId)}`;
    return item.getPictureElements().some((element) => {
      const held = element.getPicture();
      const source = held && getSource(held);
      return source instanceof ContainerPicture && source.getUrl().includes(folder);
    });
  }

  private async convertToNewContainerPicture(picture: Picture): Promise<ContainerPicture> {
    if (!isBlobPicture(picture)) {
      throw new Error(`The picture is of a not supported type: ${typeof picture}`);
    }
    const path = `${buildProjectPicturesDirName(this.projectId)}picture_${createTimeUUID()}`;
    const storedPath = await this.storage
      .save(path, await picture.getBlob(), false)
      .catch(explainRefusal(ProjectFileSaveError));
    return new ContainerPicture(
      picture.getId(),
      picture.getName(),
      picture.getWidth(true),
      picture.getHeight(true),
      picture.getFileSize(),
      picture.getCreationDate(),
      picture.getMimeType(),
      storedPath.replace(/^\//, ""),
      this.containerBaseUrl,
      picture.getTransform(),
      picture.getLocalId(),
    );
  }

  private async loadComposerProject(): Promise<Project> {
    const text = await openProjectFile(this.storage, buildProjectJsonFilename(this.projectId))
      .read()
      .catch((error) => {
        throw error instanceof FileNotFoundError ? new ProjectFileLoadError(error) : error;
      });
    return this.composerProjectFromJsonString(text);
  }

  private composerProjectFromJsonString(text: string): Project {
    try {
      const json: ProjectJSON = JSON.parse(text);
      pointToLocalFiles(json.productDefinition);
      const project = Project.fromJSON(json);
      for (const picture of project.getComposition().getPictures()) {
        if (picture instanceof ContainerPicture) picture.setBaseUrl(this.containerBaseUrl);
      }
      return project;
    } catch (error) {
      throw new ProjectFileCorruptError(error as Error);
    }
  }
}

/** The very objects that the elements hold: nobody hears of the replacement of a picture inside a wrapper. */
function getHeldPictures(composition: Composition): Set<Picture> {
  return new Set(composition.getPictureElements().flatMap((element) => element.getPicture() ?? []));
}
