import { Component, computed, inject, input, output, signal } from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import { PictureElement } from "@/composer/composition/PictureElement";
import type { EditablePicture } from "@/picture/EditablePicture";
import { AssetUrlPipe } from "../../../shared/pipes/AssetUrlPipe";
import { MessagePipe } from "../../../shared/pipes/MessagePipe";
import { FramesMenuComponent } from "../../frames/FramesMenuComponent";
import { type ComposerInput, listen } from "../../leftMenu/editorState";
import { PanelButton } from "../../navigationActions/PanelButton";
import { GroupHeaderComponent } from "../../options/GroupHeaderComponent";
import { TitledSlidingPanel } from "../../panels/TitledSlidingPanel";
import { EditorUIService } from "../../ui/EditorUIService";
import { AdjustmentFilters } from "../colorCorrection/AdjustmentFilters";
import { CroppingEditor } from "../cropping/CroppingEditor";
import { ImageFilters } from "../imageFilters/ImageFilters";
import { PictureLayoutOperations } from "./PictureLayoutOperations";

interface Tool {
  readonly id: "framesMenu" | "imageFilters" | "adjustmentFilters" | "croppingEditor";
  readonly image: string;
  readonly labelKey: string;
  readonly tooltipKey?: string;
  readonly titleKey: string;
}

const tools: readonly Tool[] = [
  {
    id: "framesMenu",
    image: "images/tenzo/frames_menu.svg",
    labelKey: "app.tenzo.frames.menu.title",
    tooltipKey: "app.tenzo.frames.menu.tooltip",
    titleKey: "app.tenzo.frames.menu.title",
  },
  {
    id: "imageFilters",
    image: "images/button/photo_editor.svg",
    labelKey: "app.composition.photoEffects.button",
    titleKey: "app.pictureEditor.effects",
  },
  {
    id: "adjustmentFilters",
    image: "images/button/color_brightness.svg",
    labelKey: "app.composition.colorCorrection.button",
    titleKey: "app.pictureEditor.adjustments",
  },
  {
    id: "croppingEditor",
    image: "images/cropRotate.svg",
    labelKey: "app.composition.cropZoom.button",
    titleKey: "app.pictureEditor.crop",
  },
];

/** All that can be done with the selected picture, in the desktop's sidebar. The chosen tool slides in. */
@Component({
  selector: "picture-editors-desktop",
  imports: [
    AdjustmentFilters,
    AssetUrlPipe,
    CroppingEditor,
    FramesMenuComponent,
    GroupHeaderComponent,
    ImageFilters,
    MessagePipe,
    PanelButton,
    PictureLayoutOperations,
    TitledSlidingPanel,
  ],
  template: `
    <div class="entries" [inert]="panelOpen()">
      @if (!isSidebarCollapsed()) {
        <group-header>{{ "app.tenzo.actionsGroup" | message }}</group-header>
      }
      <picture-layout-operations [composer]="composer()" (onPictureChanged)="onChangePictureClicked.emit()" />
      @if (!isSidebarCollapsed()) {
        <group-header>{{ "app.tenzo.photoEditing" | message }}</group-header>
      }
      @for (tool of tools(); track tool.id) {
        <panel-button
          [imageUrl]="tool.image | assetUrl"
          [tooltip]="tool.tooltipKey ?? tool.labelKey | message"
          (onSelect)="openPanel(tool.id)"
        >{{ tool.labelKey | message }}</panel-button>
      }
    </div>
    <titled-sliding-panel
      slidePosition="left"
      [title]="activeEditorTitle()"
      [closablePanel]="true"
      [isBesideWork]="true"
      [panelOpen]="panelOpen()"
      (onClose)="panelOpen.set(false)"
    >
      <image-filters
        [hidden]="activeEditor() !== 'imageFilters'"
        [composer]="composer()"
        [selectedPicture]="selectedPicture()"
        (onExecute)="onPictureEditAction.emit()"
      />
      @if (activeEditor() === "adjustmentFilters") {
        <adjustment-filters
          [composer]="composer()"
          [selectedPicture]="selectedPicture()"
          (onExecute)="onPictureEditAction.emit()"
        />
      } @else if (activeEditor() === "croppingEditor") {
        <cropping-editor [composer]="composer()" (onExecute)="onPictureEditAction.emit()" />
      } @else if (activeEditor() === "framesMenu" && framesEnabled()) {
        <frames-menu
          [vertical]="true"
          [composer]="composer()"
          [pictureElement]="selectedPictureElement()"
          (onFrameApplied)="onPictureEditAction.emit()"
        />
      }
    </titled-sliding-panel>
  `,
  styles: `
    :host { flex: auto; display: flex; flex-direction: column; width: 100%; min-height: 0; background: var(--paper); }
    .entries { overflow: hidden auto; }
  `,
})
export class PictureEditorsDesktopComponent {
  readonly composer = input<ComposerInput>();
  readonly selectedPicture = input<EditablePicture | null>();
  readonly selectedPictureElement = input<PictureElement | null>();
  readonly framesEnabled = input(false);
  readonly onPictureEditAction = output();
  readonly onChangePictureClicked = output();

  private readonly editor = computed(() => this.composer()?.getEditor());

  protected readonly isSidebarCollapsed = toSignal(inject(EditorUIService).isSidebarCollapsed$);
  protected readonly tools = computed(() =>
    tools.filter(({ id }) => id !== "framesMenu" || this.framesEnabled()),
  );
  protected readonly panelOpen = signal(false);
  protected readonly activeEditor = signal<Tool["id"] | null>(null);
  protected readonly activeEditorTitle = computed(() => {
    const tool = tools.find(({ id }) => id === this.activeEditor());
    return tool ? nuvel.message(tool.titleKey) : "";
  });

  constructor() {
    listen(
      () => [
        this.editor()?.onElementSelectionChange,
        this.editor()?.getTransactionManager()?.onChange,
      ],
      () => {
        if (!this.isSinglePictureSelected) this.panelOpen.set(false);
      },
    );
  }

  /** Elements of other kinds don't count. */
  get isSinglePictureSelected(): boolean {
    const pictures = this.editor()
      ?.getSelectedElements()
      .filter((each) => each instanceof PictureElement);
    return pictures?.length === 1 && !pictures[0].isEmpty();
  }

  openPanel(identifier: Tool["id"]): void {
    this.activeEditor.set(identifier);
    this.panelOpen.set(true);
  }
}
