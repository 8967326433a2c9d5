import {
  Component,
  ElementRef,
  Input,
  inject,
  input,
  type OnDestroy,
  type OnInit,
  output,
} from "@angular/core";
import { downgrade } from "../../../utils/bridge/marks";

type Consumer = Pick<qem.media.PictureConsumer, "applyPictures">;

/** All buttons share one file selector, so one handler serves them for as long as there is one. */
const buttons = new Set<FileBrowseButton>();
let sharedConsumer: Consumer | null = null;

/** Lies inside a button of its host, and makes it open the system's file chooser. */
@downgrade()
@Component({
  selector: "file-browse-button",
  template: "",
  styles: ":host { position: absolute; inset: 0; cursor: pointer; }",
  host: { "(click)": "browse()" },
})
export class FileBrowseButton implements OnInit, OnDestroy {
  readonly pictureList = input<qem.media.PictureList | null>();
  readonly onLoadingStateChanged = output<boolean>();

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly selector = qem.io.FileSelector.getHiddenFileSelector();
  private ownConsumer: Consumer | null = null;

  /** One for all buttons. */
  @Input() set pictureConsumer(consumer: Consumer | null | undefined) {
    if (consumer && sharedConsumer && consumer !== sharedConsumer) {
      console.warn("FileBrowseButton assigned a different consumer");
    }
    this.ownConsumer = consumer ?? null;
    sharedConsumer = this.ownConsumer;
  }

  static handleFileSelectorChange({ files }: { readonly files: readonly nuvel.io.Picture[] }) {
    sharedConsumer?.applyPictures(files.filter((file) => "loadImage" in file));
  }

  ngOnInit(): void {
    const { element, selector } = this;
    selector.onPrepareStarted().add(this.announceStart, this);
    selector.onPrepareFinished().add(this.announceEnd, this);
    this.pictureList()?.setFileSelector(selector);
    selector.refresh();
    if (buttons.size === 0) {
      selector.onFilesSelected().add(FileBrowseButton.handleFileSelectorChange);
    }
    buttons.add(this);
    // A key presses the host's button, not what lies inside it.
    element.closest("button, [role=button]")?.addEventListener("click", ({ target }) => {
      if (target !== element && buttons.has(this)) this.browse();
    });
  }

  ngOnDestroy(): void {
    const { selector } = this;
    selector.onPrepareStarted().remove(this.announceStart, this);
    selector.onPrepareFinished().remove(this.announceEnd, this);
    buttons.delete(this);
    if (![...buttons].some((other) => other.ownConsumer === sharedConsumer)) sharedConsumer = null;
    if (buttons.size === 0) {
      selector.onFilesSelected().remove(FileBrowseButton.handleFileSelectorChange);
    }
  }

  protected browse(): void {
    const component = this.selector.getFileSelectorComponent();
    if (component instanceof nuvel.io.Uploader) {
      document.getElementById(component.getRuntimeId() ?? "")?.click();
    }
  }

  private announceStart(): void {
    this.onLoadingStateChanged.emit(true);
  }

  private announceEnd(): void {
    this.onLoadingStateChanged.emit(false);
  }
}
