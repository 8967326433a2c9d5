import { CancelablePromise } from "../core/async/cancelable-promise";
import { browser } from "../core/browser";
import { config } from "../core/config";
import { IllegalArgumentError, IllegalStateError } from "../core/errors";
import { getData, setData } from "../core/html";
import { type ListenerList, listOf } from "../core/listener-list";
import { NuvelObject } from "../core/object";
import { register } from "../core/registry";
import { message } from "../core/text/messages";
import { Component } from "../ui/component";
import { keepReadable, toArrayBuffer } from "./blob";
import type { FileProgress, FileSystem, UploadParameters } from "./files";
import { reportRefusedFiles, reportUnreadableFiles } from "./refused-files";
import { postFile } from "./upload-request";
import { UploaderFile, UploaderPicture } from "./uploader-files";

/** Pictures that are read and reported together. */
const CHUNK = 20;
const MEGABYTE = 1024 * 1024;
const TYPES = /^image\/(jpeg|png)$/;
const ACCEPT = ".jpg,.jpeg,.png,image/jpeg,image/png";

let inputCount = 0;

/** The button with which the user selects pictures in the browser, and their way to the server. */
export class Uploader extends Component {
  static {
    register(this, "nuvel.io.Uploader");
  }

  declare private browseButton: HTMLButtonElement;
  private readonly fileSystem = new UploaderFileSystem(this);
  private readonly uploadUrl: string;
  /** Its click opens the system's file chooser. */
  private input: HTMLInputElement | null = null;
  /** A newer selection silences the older ones. */
  private selection = 0;

  constructor(element?: HTMLElement | string | null, uploadUrl?: string) {
    super(element);
    this.uploadUrl = uploadUrl ?? this.getData("uploadUrl", "");
    this.init();
  }

  protected override createElement(): HTMLElement {
    const button = document.createElement("button");
    button.type = "button";
    button.textContent = message("qem.io.browseButtonLabel");
    return button;
  }

  /** The button moves into a wrapper, which takes over its identity. */
  protected override initElement(button: HTMLElement): HTMLElement {
    this.browseButton = button as HTMLButtonElement;
    button.classList.add("browse-files", "nuvel-ui-button");
    const wrapper = document.createElement("div");
    if (button.id) {
      wrapper.id = button.id;
      button.removeAttribute("id");
    }
    for (const key of ["nuvelUi", "uploadUrl"]) {
      setData(wrapper, key, getData(button, key));
      setData(button, key, null);
    }
    button.replaceWith(wrapper);
    wrapper.append(button);
    button.addEventListener("click", () => this.input?.click());

    const directoryAttribute = browser.supportsDirectories();
    if (directoryAttribute && !/Firefox/.test(navigator.userAgent)) {
      wrapper.append(this.createDirectoryButton(directoryAttribute));
      if (config.getOptBoolean("nuvel.io.Uploader.allowHideFileSelection", true)) {
        wrapper.classList.add("has-directory-selection");
      }
    }
    return wrapper;
  }

  private createDirectoryButton(attribute: string): HTMLButtonElement {
    const button = document.createElement("button");
    button.type = "button";
    button.className = "browse-directories nuvel-ui-button";
    button.textContent = message("qem.io.browseDirectoryButtonLabel");
    button.addEventListener("click", () => {
      this.input?.setAttribute(attribute, "");
      this.browseButton.click();
      this.input?.removeAttribute(attribute);
    });
    return button;
  }

  /** Needs an upload URL, and does nothing a second time. */
  init(): void {
    if (this.input || !this.uploadUrl) {
      return;
    }
    const input = document.createElement("input");
    input.type = "file";
    input.id = `nuvel-io-uploader-${++inputCount}`;
    input.multiple = true;
    // Android then offers the gallery in place of a plain list of files.
    input.accept = /Android.*Chrome/.test(navigator.userAgent) ? "image/*" : ACCEPT;
    input.hidden = true;
    input.addEventListener("change", (event) => {
      // Widgets around this one announce their pictures under the same name.
      event.stopPropagation();
      const files = [...(input.files ?? [])];
      // Phones hand over the newest first, but iPhones keep the order of the taps.
      const isPhone = config.getOptString("qem.device.id") === "phone";
      if (isPhone && !/iPhone/.test(navigator.userAgent)) files.reverse();
      // The same files may be selected again.
      input.value = "";
      this.select(files);
    });
    this.element.append(input);
    this.input = input;
  }

  isInitialized(): boolean {
    return this.input !== null;
  }

  /** The id of the file input, which other buttons may click. */
  getRuntimeId(): string | null {
    return this.input?.id ?? null;
  }

  getFileSystem(): UploaderFileSystem {
    return this.fileSystem;
  }

  private select(files: readonly File[]): void {
    if (files.length === 0) {
      return;
    }
    const megabytes = config.getInt("nuvel.io.maxPictureFileSize", 25);
    // By type: Windows names many a JPEG photo .jfif.
    const isAccepted = (file: File) => TYPES.test(file.type) && file.size <= megabytes * MEGABYTE;
    // Browsers don't always know a type for the photos of an iPhone.
    const isPhoto = (file: File) => file.type.startsWith("image/") || /\.hei[cf]$/i.test(file.name);
    // A folder may hold anything, but nobody should miss a photo later.
    const refused = files.filter((file) => isPhoto(file) && !isAccepted(file));
    reportRefusedFiles(
      refused.map(({ name }) => name),
      megabytes,
    );
    const accepted = files.filter(isAccepted);
    if (accepted.length === 0) return;
    this.fileSystem.onPrepareStarted().trigger(null);
    void this.addFiles(accepted);
  }

  /** Reads the pictures and reports them chunk by chunk, those without metadata left out. */
  async addFiles(files: readonly File[]): Promise<void> {
    const selection = ++this.selection;
    const chunkCount = Math.ceil(files.length / CHUNK);
    const unreadable: string[] = [];
    for (let chunk = 1; chunk <= chunkCount; chunk++) {
      const load = async (file: File) => {
        const picture = this.wrap(file);
        if (!(picture instanceof UploaderPicture)) {
          console.warn("Not a picture", file.name);
          return [];
        }
        try {
          return [await picture.loadMetaData()];
        } catch (error) {
          console.warn("Error while loading image", file.name, error);
          unreadable.push(file.name);
          return [];
        }
      };
      const chosen = await keepReadable(files.slice((chunk - 1) * CHUNK, chunk * CHUNK));
      // In the order in which they were chosen, whichever is read first.
      const pictures = (await Promise.all(chosen.map(load))).flat();
      if (this.isDestroyed() || selection !== this.selection) {
        return;
      }
      // From an online drive, this may have taken a minute.
      if (chunk === 1) this.fileSystem.onPrepareFinished().trigger(null);
      for (const picture of pictures) {
        this.trigger("selectFiles", picture);
        this.fileSystem.trigger("selectFiles", picture);
      }
      this.fileSystem.trigger("change", pictures, chunk, chunkCount);
    }
    reportUnreadableFiles(unreadable);
  }

  wrap(file: File): UploaderFile {
    const FileClass = file.type.startsWith("image/") ? UploaderPicture : UploaderFile;
    return new FileClass(file, this.fileSystem);
  }

  /** Sends the file, or the smaller picture that was prepared, with the checksum of what is sent. */
  upload(
    file: UploaderFile,
    parameters: UploadParameters,
    onProgress: (progress: FileProgress) => void = () => {},
    url?: string,
  ): CancelablePromise<unknown> {
    const source = file.getUploadData();
    const name = file.getName();
    const isResized = file instanceof UploaderPicture && file.isResized();
    // A browser would read the file once more while it sends it, and might send what it has become by then.
    return CancelablePromise.fromPromise(toArrayBuffer(source)).then((bytes) => {
      const data = new Blob([bytes], { type: source.type });
      return file.getCRC32(data).then((checksum) => {
        const fields = { ...parameters, ...(isResized && { filename: name }), checksum };
        return postFile(url || this.uploadUrl, fields, data, name, onProgress);
      });
    });
  }
}

/** The selected files as the platform client sees them. */
export class UploaderFileSystem extends NuvelObject implements FileSystem {
  static {
    register(this, "nuvel.io.UploaderFileSystem");
  }

  constructor(private readonly uploader: Uploader) {
    super();
  }

  onPrepareStarted(): ListenerList<null> {
    return listOf(this, "onPrepareStarted");
  }

  onPrepareFinished(): ListenerList<null> {
    return listOf(this, "onPrepareFinished");
  }

  init(onSuccess?: () => void, onError?: (error: unknown) => void): void {
    this.uploader.init();
    if (this.uploader.isInitialized()) {
      onSuccess?.();
    } else {
      onError?.(new IllegalStateError("The uploader has no upload address"));
    }
  }

  /** Pictures come with their metadata. */
  createFile(value: unknown): CancelablePromise<UploaderFile> {
    if (!(value instanceof File || value instanceof UploaderFile)) {
      return CancelablePromise.reject(
        new IllegalArgumentError(
          "The file system can only process platform files and library files",
        ),
      );
    }
    const file = value instanceof File ? this.uploader.wrap(value) : value;
    return file instanceof UploaderPicture ? file.loadMetaData() : CancelablePromise.resolve(file);
  }

  upload(
    file: UploaderFile,
    parameters: UploadParameters,
    onProgress?: (progress: FileProgress) => void,
    url?: string,
  ): CancelablePromise<unknown> {
    return this.uploader.upload(file, parameters, onProgress, url);
  }
}
