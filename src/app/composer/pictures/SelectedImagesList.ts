import { NgTemplateOutlet } from "@angular/common";
import {
  Component,
  Input,
  inject,
  NgZone,
  type OnChanges,
  type OnInit,
  output,
  type SimpleChanges,
  signal,
  ViewChild,
} from "@angular/core";
import { WorkflowService } from "../../services/routing/WorkflowService";
import { SvgIcon } from "../../shared/buttons/SvgIcon";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { downgrade } from "../../utils/bridge/marks";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { ButtonActionDirective } from "../shared/pictureList/ButtonActionDirective";
import { FileBrowseButton } from "../shared/pictureList/FileBrowseButton";
import { ItemsPerLineSelector } from "../shared/pictureList/ItemsPerLineSelector";
import { MultiSelectionHelp } from "../shared/pictureList/MultiSelectionHelp";
import { SortOrderSelector } from "../shared/pictureList/SortOrderSelector";
import { ToggleSelectionButton } from "../shared/pictureList/ToggleSelectionButton";
import { offersCloudPhotos, usesPopOver } from "./addingPictures";
import { ImageSelectionPopOver } from "./ImageSelectionPopOver";
import { ImageSelectionService } from "./ImageSelectionService";
import { PictureList } from "./PictureList";

type SortOrder = qem.media.PictureListSortOrder;

const MIN_PICTURE_SIZE = 64;

/** The pictures that the user has brought in for a design, from where they go to its editor. */
@downgrade()
@Component({
  selector: "selected-images-list",
  imports: [
    ButtonActionDirective,
    FileBrowseButton,
    ImageSelectionPopOver,
    ItemsPerLineSelector,
    MessagePipe,
    MultiSelectionHelp,
    NgTemplateOutlet,
    PictureList,
    SortOrderSelector,
    SvgIcon,
    ToggleSelectionButton,
  ],
  templateUrl: "./SelectedImagesList.html",
  styleUrl: "./SelectedImagesList.css",
})
export class SelectedImagesList implements OnChanges, OnInit {
  @Input() consumer?: qem.media.PictureConsumer | null;
  /** An element of the host, which becomes the platform's add button. It names its type in "data-add-type". */
  @Input() addSelectedButton?: HTMLElement | null;
  @Input() addAllButton?: HTMLElement | null;
  @Input() changeImagesAllowed?: boolean | null = true;
  /** Whether adding photos is the screen's main action while there are none. */
  @Input() isFirstStep?: boolean | null;
  /** The largest picture size in pixels for one, two and three pictures a row; 0 for no limit. */
  @Input() maxPictureSizes?: readonly number[] | null;
  readonly onPictureCountChanged = output<number>();

  @ViewChild(PictureList, { static: true }) private readonly host!: PictureList;
  private readonly zone = inject(NgZone);
  private readonly selection = inject(ImageSelectionService);
  private readonly workflow = inject(WorkflowService);
  private readonly vrxApp = inject(VistrelXApp);

  protected readonly isPhone = this.vrxApp.device === "phone";
  protected readonly useImageSelectionPopOver = usesPopOver(this.vrxApp);
  protected readonly useCloudPhotos = offersCloudPhotos(this.vrxApp);
  protected readonly unsortedConstant = qem.media.PictureListSortOrder.ADDED_TO_LIST_INV;
  protected readonly sortOrder = signal<SortOrder>(qem.media.PictureListSortOrder.NAME);
  protected readonly pictureCount = signal(0);
  protected readonly selectionCount = signal(0);
  protected readonly loading = signal(false);
  protected readonly hasOneLocalPicture = signal(false);
  protected picturesPerRow = this.vrxApp.device === "desktop" ? 3 : 2;
  private externalPictures = false;

  get list(): qem.media.PictureList {
    return this.host.nuvelComponent;
  }

  ngOnChanges(changes: SimpleChanges): void {
    this.changeImagesAllowed ??= true;
    if (changes["consumer"] && this.consumer) this.setConsumer(this.consumer);
    if (changes["addSelectedButton"]) this.bindButton(this.addSelectedButton);
    if (changes["addAllButton"]) this.bindButton(this.addAllButton);
  }

  ngOnInit(): void {
    const { list } = this;
    const fitPictures = () => this.picturesPerRowChanged(this.picturesPerRow);
    fitPictures();
    this.handleSortOrder(this.sortOrder());
    this.zone.runOutsideAngular(() => {
      list.setDoubleTapEnabled(true);
      list.onResize().add(fitPictures);
    });
    list.onItemsAdded().add(() => {
      if (!this.externalPictures) {
        this.handleSortOrder(this.unsortedConstant);
        // Now the new ones stand at the top.
        list.setScrollY(0);
      }
      fitPictures();
    });
    list.onPicturesChanged().add(this.countPictures, this);
    list.onSelectionChanged().add(() => this.selectionCount.set(list.getSelectionCount()));
    // It may have taken over the pictures of the design already.
    if (list.getItemCount() > 0) this.countPictures();
    this.selection.getExternalPictures().then(
      (pictures) => this.addExternalPictures(pictures),
      (error) => console.warn("Unable to get the external pictures:", error),
    );
  }

  protected leads(): boolean {
    return this.isFirstStep === true && this.pictureCount() === 0;
  }

  openImageSelectionDialog(): void {
    this.selection.openImageSelectionDialog({
      consumer: this.list,
      hideLocalImageSelection: this.useCloudPhotos && this.useImageSelectionPopOver,
    });
  }

  picturesPerRowChanged(count: number): void {
    this.picturesPerRow = count;
    const size = Math.max(MIN_PICTURE_SIZE, Math.round(this.list.getWidth() / count));
    this.list.setImageSize(Math.min(size, this.maxPictureSizes?.[count - 1] || size));
  }

  setConsumer(consumer: qem.media.PictureConsumer): void {
    const isEditor = consumer instanceof qem.composer.Editor;
    this.list.setPictureConsumer(consumer, isEditor);
    // Prints are made of many photos. What an editor's menu offers is for a single one.
    const { MULTI, SIMPLE_MULTI } = nuvel.ui.SelectionMode;
    this.list.setSelectionMode(isEditor ? MULTI : SIMPLE_MULTI);
    this.list.setShowRemoveSelectedPicturesInContextMenu(!this.workflow.photosExtensionMode);
  }

  handleLoading(loading: boolean): void {
    this.loading.set(loading);
  }

  handleSortOrder(order: SortOrder): void {
    this.sortOrder.set(order);
    this.list.setSortOrder(order);
  }

  private bindButton(element?: HTMLElement | null): void {
    nuvel.ui.get(element, qem.media.AddToPictureConsumerButton)?.setPictureList(this.list);
  }

  private countPictures(): void {
    const count = this.list.getItemCount();
    this.pictureCount.set(count);
    this.hasOneLocalPicture.set(count === 1 && this.list.getPictures()[0].isLocal());
    this.zone.run(() => this.onPictureCountChanged.emit(count));
  }

  private addExternalPictures(pictures: readonly nuvel.io.Picture[]): void {
    if (pictures.length === 0 || this.list.isDestroyed()) return;
    this.externalPictures = true;
    this.handleSortOrder(qem.media.PictureListSortOrder.ADDED_TO_LIST);
    this.list.applyPictures(pictures);
  }
}
