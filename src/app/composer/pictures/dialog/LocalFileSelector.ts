import { applyScopeIfSafe } from "../../../utils/bridge/applyScope";
import { component, inject, input } from "../../../utils/bridge/marks";
import type { VistrelXApp } from "../../../vrx/VistrelXApp";
import { offersCloudPhotos, usesPopOver } from "../addingPictures";
import type {
  FolderState,
  ImageSelectionService,
  LocalSourceState,
} from "../ImageSelectionService";
import { ToggleSignals } from "../ToggleSignals";

/** Milliseconds until the dialog has come to rest. */
const REFRESH_DELAY = 300;

/** Only the containers' selectors know folders. */
type SelectorComponent = nuvel.ui.Component & { getCurrentFolder?(): FolderState["folder"] };

/** The device's pictures as a source: a container's folders, or the browser's file choice. */
@component({ template: "" })
@inject("$scope", "$element", "ImageSelectionService", "vrxApp")
export class LocalFileSelector {
  @input() active = false;

  private readonly selector: qem.io.FileSelector;
  /** Those of the current folder, which come in chunks. */
  private files: readonly nuvel.io.Picture[] = [];
  private refreshTimer?: number;

  constructor(
    private readonly scope: angular.IScope,
    element: JQuery,
    private readonly service: ImageSelectionService,
    private readonly vrxApp: VistrelXApp,
  ) {
    this.selector = new qem.io.FileSelector(element[0]);
  }

  $onInit(): void {
    const { selector } = this;
    selector.hidePellam();
    selector.on("change", this.handleChange, this);
    selector.onPrepareStarted().add(() => this.setState("prepare"));
    selector.onPrepareFinished().add(() => this.setState("ready"));
    this.service.pictureSourceToggleListeners.add(this.togglePictureSource, this, this.scope);
  }

  $onChanges(): void {
    if (this.active) this.activate();
  }

  $onDestroy(): void {
    clearTimeout(this.refreshTimer);
    this.selector.destroy();
  }

  activate(): void {
    this.service.setCurrentSource(this.selector);
    // The folder that was open last still is, but the list has just been emptied.
    const { fileSystem } = qem.io;
    fileSystem.init(() => {
      const component: SelectorComponent = fileSystem.getFileSelector();
      if (component.getCurrentFolder?.()) fileSystem.regenerate();
      if (this.isOnlyChoice())
        component.element.querySelector<HTMLElement>(".browse-files")?.click();
    });
  }

  /** Then a customer who has asked to add photos needn't do so again in an empty dialog. */
  private isOnlyChoice(): boolean {
    return usesPopOver(this.vrxApp) && !offersCloudPhotos(this.vrxApp);
  }

  togglePictureSource(state: ToggleSignals): void {
    clearTimeout(this.refreshTimer);
    if (state === ToggleSignals.Open) {
      this.selector.showPellam();
      this.refreshTimer = window.setTimeout(() => this.selector.refresh(), REFRESH_DELAY);
    } else {
      this.selector.hidePellam();
    }
  }

  private handleChange(_: unknown, files: nuvel.io.Picture[] | null, chunk: number): void {
    this.files = [...(chunk > 1 ? this.files : []), ...(files ?? [])];
    const component: SelectorComponent = this.selector.getFileSelectorComponent();
    this.service.setCurrentFolder(component.getCurrentFolder?.() ?? null, this.files);
    applyScopeIfSafe(this.scope);
  }

  private setState(state: LocalSourceState): void {
    this.service.setLocalSourceState(state);
    applyScopeIfSafe(this.scope);
  }
}
