import type { AbstractNativeProjectService } from "./project-service";

type Project = qem.project.Project;
type Runtime = qem.runtime.ContainerRuntime;
export type Composition = NonNullable<Awaited<ReturnType<Project["loadComposition"]>>>;

const { ProgressStep, StepwiseProgress } = qem.progress;
const { createPreview, stoppable } = qem.cart.progress;

const PREVIEW_SIZE = 256;

/** Brings the server's pictures of a design onto the device, one after another. */
export class DownloadRemotePictures extends ProgressStep<void> {
  constructor(composition: Composition | null, projectId: string, runtime: Runtime) {
    const pictures = qem.io.HybridPicture.withoutUploadedPictures(() => [
      ...new Set(composition?.getRemotePictures()),
    ]);
    const run = async (checkCanceled: () => void) => {
      this.setAction("download");
      for (const [i, picture] of pictures.entries()) {
        const preview = nuvel.io.pictureImageLoader.loadImage(
          picture,
          PREVIEW_SIZE,
          qem.imageCache,
        );
        const show = () => this.setPicture(createPreview(preview, picture));
        show();
        preview.onUpdate().add(show);
        const downloaded = await runtime
          .downloadQemPicture(picture, projectId)
          .finally(() => preview.onUpdate().remove(show));
        checkCanceled();
        this.setProgress(i + 1);
        composition?.replacePicture(picture, qem.io.HybridPicture.wrap(downloaded));
      }
    };
    super(stoppable(run), "downloadRemotePictures", false, true, pictures.length);
  }
}

/** Does the same for the texts whose images lie on the server. */
export class DownloadRemoteTextImages extends ProgressStep<void> {
  constructor(composition: Composition | null, projectId: string, runtime: Runtime) {
    const texts = (composition?.getTextElements() ?? []).flatMap((element) => {
      const image = element.getTextImage();
      const isOnServer = image instanceof qem.composition.ClientRenderedServerStoredTextImage;
      return isOnServer && !element.isEmpty() ? [{ element, url: image.buildImageUrl() }] : [];
    });
    const run = async (checkCanceled: () => void) => {
      this.setAction("download");
      for (const [i, { element, url }] of texts.entries()) {
        const id = await runtime.downloadImage(url, projectId);
        checkCanceled();
        this.setProgress(i + 1);
        element.replaceImage(
          new qem.composition.ServerRenderedClientStoredTextImage(element, id),
          id,
        );
      }
    };
    super(stoppable(run), "downloadText", false, false, texts.length);
  }
}

const WRITING = "finalizeSaveProject";

/** Writes the project's files. It can't be cancelled: half of them would be of no use. */
export class SaveLocalProjectData extends ProgressStep<Project> {
  constructor(project: Project, store: AbstractNativeProjectService, checkPictures: boolean) {
    project.getDescriptor().updateLastModified();
    const run = async () => {
      this.setAction("finalize");
      const path = await store.getProjectFile(project.getId(), false);
      this.setProgress(1);
      // Before the writing: a design that has lost pictures must not replace the last sound one.
      await store.reservePictures(project, project.getId(), checkPictures);
      this.setProgress(2);
      console.log(`Saving project ${project.getId()}`);
      await store.writeProject(path, project);
      this.setProgress(3);
      await store.updatePreviewImage(project);
      this.setProgress(4);
      await store.addProjectDescriptor(project.getDescriptor());
      this.setProgress(5);
      store.onProjectSaved().trigger(project);
      this.setProgress(6);
      return project;
    };
    super((resolve) => resolve(run()), WRITING, false, false, 6);
  }
}

/** Seconds, roughly. */
const WEIGHTS = {
  downloadRemotePicturesSeconds: 20,
  downloadRemoteTextImagesSeconds: 4,
  saveLocalProjectData: 4,
} as const;

/** Saves a project with all that it shows, so that it opens without the server. */
export class SaveLocalProject extends StepwiseProgress<Project> {
  static readonly WEIGHTS = WEIGHTS;

  constructor(
    project: Project,
    runtime: Runtime,
    store: AbstractNativeProjectService,
    checkPictures: boolean,
  ) {
    let composition: Composition | null = null;
    const steps: (() => PromiseLike<unknown>)[] = [
      async () => {
        composition = await project.loadComposition();
      },
      () => new DownloadRemotePictures(composition, project.getId(), runtime),
      () => new DownloadRemoteTextImages(composition, project.getId(), runtime),
      () => new SaveLocalProjectData(project, store, checkPictures),
      async () => {
        store.onProjectSaved().trigger(project);
        return project;
      },
    ];
    super(3, (index) => steps[index]?.());
    this.stepSeconds = Object.values(WEIGHTS);
  }

  /** Too late once the files are being written: they stay, so the save must not count as cancelled. */
  override async cancel(): Promise<boolean> {
    return this.getEvent().step?.id !== WRITING && super.cancel();
  }
}
