import type { ClosablePanel, ClosablePanelService } from "../../services/ClosablePanelService";
import type { ImageSelectionService } from "../pictures/ImageSelectionService";

type Editor = qem.composer.Editor;

/** The tabs in their order, each with what the design must allow for it. */
const permissions = {
  pictures: () => true,
  layouts: (editor) => editor?.isApplyLayoutAllowed(),
  cliparts: (editor) => editor?.isAddClipartAllowed(),
  decoeffects: (editor) => editor?.isApplyDecoEffectsAllowed(),
  backgrounds: (editor) => editor?.isSetBackgroundAllowed(),
} satisfies Record<string, (editor: Editor | null) => boolean | undefined>;

export type TabName = keyof typeof permissions;

/** The state of the side panel. On phones it slides over the design, and makes way for what is dragged out of it. */
export class SideTabs implements ClosablePanel {
  readonly sparesFields = true;
  readonly names = Object.keys(permissions) as TabName[];
  currentTab: TabName = "pictures";
  private visible: boolean;
  /** The panel has closed for a drag, and comes back after the drop. */
  private watchingForDrag = false;
  private editor: Editor | null = null;

  constructor(
    private readonly isPhone: boolean,
    private readonly selection: Pick<ImageSelectionService, "closePictureSource">,
    private readonly panels: ClosablePanelService,
    private readonly refresh: () => void,
  ) {
    this.visible = !isPhone;
  }

  get tabsVisible(): boolean {
    return this.visible;
  }

  set tabsVisible(visible: boolean) {
    this.visible = visible;
    if (this.isPhone) {
      this.panels.removePanel(this);
      if (visible) this.panels.pushPanel(this);
      else this.selection.closePictureSource();
    }
    this.refresh();
  }

  get isOpened(): boolean {
    return this.visible;
  }

  close(): void {
    this.tabsVisible = false;
  }

  end(): "ended" {
    this.close();
    return "ended";
  }

  setEditor(editor: Editor): void {
    this.editor = editor;
    editor.onDragDrop().add(() => {
      if (this.watchingForDrag) this.tabsVisible = true;
      this.watchingForDrag = false;
    });
    editor.onDragDetect().add(() => {
      this.watchingForDrag = false;
    });
  }

  isAllowed(name: TabName): boolean {
    return permissions[name](this.editor) ?? false;
  }

  showTab(name: TabName): void {
    if (!this.isAllowed(name)) return;
    this.tabsVisible = name !== this.currentTab || !this.visible;
    this.currentTab = name;
  }

  /** After something was added from the panel, which leaves hardly any of the design free on an upright phone. */
  showDesign(): void {
    if (this.isPhone && matchMedia("(orientation: portrait)").matches) this.close();
  }

  readonly makeWayForDrag = (): void => {
    if (!this.isPhone) return;
    this.tabsVisible = false;
    this.watchingForDrag = true;
  };
}
