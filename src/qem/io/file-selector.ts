import { defer } from "@/nuvel/core/defer";
import { type ListenerList, listOf } from "@/nuvel/core/listener-list";
import { register } from "@/nuvel/core/registry";
import type { Picture } from "@/nuvel/io/files";
import { Component } from "@/nuvel/ui/component";
import type { PictureFileSystem } from "./file-system";
import { fileSystem as ownFileSystem } from "./filesystem/qem-file-system";
import { remoteFileSystem } from "./filesystem/remote-file-system";

const EVENTS = ["change", "hierarchyChanged"] as const;

/** Shows where the user picks pictures and tells the screens which ones there are. */
export class FileSelector extends Component {
  static {
    register(this, "qem.io.FileSelector");
  }

  private static hidden: FileSelector | null = null;

  private readonly fileSystem: PictureFileSystem;
  private isReady = false;

  constructor(source?: HTMLElement | string | null, fileSystem?: PictureFileSystem | null) {
    super(source);
    this.fileSystem = fileSystem ?? (this.hasData("remote") ? remoteFileSystem : ownFileSystem);
    for (const type of EVENTS) this.fileSystem.on(type, this.passOn, this);
    this.fileSystem.on("filesSelected", this.announceFiles, this);
    this.fileSystem.onPrepareStarted().add(this.announceStart, this);
    this.fileSystem.onPrepareFinished().add(this.announceEnd, this);
    // In a later task, so that whoever made this selector hears of it.
    this.fileSystem.init(() => {
      if (!this.isDestroyed()) defer(this.handleInitialized, this);
    });
  }

  /**
   * The one selector of screens that have none of their own, kept out of sight in the page: they click its
   * file input.
   */
  static getHiddenFileSelector(): FileSelector {
    if (!FileSelector.hidden) {
      const element = document.createElement("div");
      element.hidden = true;
      document.body.append(element);
      FileSelector.hidden = new FileSelector(element, ownFileSystem);
    }
    return FileSelector.hidden;
  }

  private handleInitialized(): void {
    if (this.isDestroyed()) return;
    this.isReady = true;
    this.getFileSelectorComponent();
    this.onInitialized().trigger(this.fileSystem);
  }

  /** A file system has one such component: it moves to the selector that was asked last. */
  getFileSelectorComponent(): Component {
    const component = this.fileSystem.getFileSelector();
    if (component.getElement().parentElement !== this.container) this.append(component);
    return component;
  }

  onInitialized(): ListenerList<PictureFileSystem> {
    return listOf(this, "onInitialized");
  }

  onPrepareStarted(): ListenerList<null> {
    return listOf(this, "onPrepareStarted");
  }

  onPrepareFinished(): ListenerList<null> {
    return listOf(this, "onPrepareFinished");
  }

  /** Triggered once for each selection of files, with all of them. */
  onFilesSelected(): ListenerList<{ readonly files: readonly Picture[] }> {
    return listOf(this, "onFilesSelected");
  }

  private passOn({ type }: { readonly type: string }, ...args: unknown[]): void {
    this.trigger(type, ...args);
  }

  private announceFiles(_: unknown, files: readonly Picture[]): void {
    this.onFilesSelected().trigger({ files });
  }

  private announceStart(): void {
    this.onPrepareStarted().trigger(null);
  }

  private announceEnd(): void {
    this.onPrepareFinished().trigger(null);
  }

  /** Lays the selector out again after it became visible. */
  refresh(): void {
    if (this.isReady) this.getFileSelectorComponent().redraw();
  }

  showPellam(): void {
    this.show();
  }

  hidePellam(): void {
    this.hide();
  }

  override destroy(): void {
    for (const type of EVENTS) this.fileSystem.off(type, this.passOn, this);
    this.fileSystem.off("filesSelected", this.announceFiles, this);
    this.fileSystem.onPrepareStarted().remove(this.announceStart, this);
    this.fileSystem.onPrepareFinished().remove(this.announceEnd, this);
    // The component lives on with its file system.
    for (const element of [...this.container.children]) element.remove();
    super.destroy();
  }
}
