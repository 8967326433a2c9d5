import { Location } from "@angular/common";
import { Component, inject, type OnDestroy, type OnInit } from "@angular/core";
import { ActivatedRoute, Router } from "@angular/router";
import { Cancel, CancelToken } from "@/zirca/async";
import { Composer3Service, SimpleBookRoutes } from "../../../../composer3/core/Composer3Service";
import { SharedModule } from "../../../../shared/SharedModule";
import { getProductParameters } from "../../../bookRoutes";
import { CurationPictureStore } from "../../service/CurationPictureStore";
import { CurationService } from "../../service/CurationService";
import { LetDirective } from "../../view/LetDirective";
import { Template } from "../../view/Template";
import { TemplateHost } from "../../view/TemplateHost";
import { Loading } from "../Loading";
import { MultiPictureSelection } from "./MultiPictureSelection";
import { SinglePictureSelection } from "./SinglePictureSelection";

/** The user adjusts what the device suggests for the chosen events. */
@Component({
  selector: "curation-picture-selection",
  imports: [
    LetDirective,
    Loading,
    MultiPictureSelection,
    SharedModule,
    SinglePictureSelection,
    Template,
    TemplateHost,
  ],
  template: `
    <div class="tools">
      <button type="button" class="bar-button" [title]="'app.curation.back' | message" (click)="goBack()">
        <ui-svg-icon [imageUrl]="'images/head_back_thin' | assetUrl" [size]="24" />
      </button>
      <h1>{{ "app.curation.pictureSelection.title" | message }}</h1>
    </div>
    <template-host class="body" [chooseTemplate]="view">
      <ng-template asTemplate="grid">
        <curation-multi-picture-selection [displayedPictureIndex]="index" (enterSinglePictureViewEvent)="showPicture($event)" />
      </ng-template>
      <ng-template asTemplate="single"><curation-single-picture-selection [(index)]="index" /></ng-template>
      <ng-template asTemplate="failed">
        <div class="notice" role="alert">
          <p>{{ "app.curation.pictureSelection.failed" | message }}</p>
          <button type="button" class="btn quiet" (click)="analyze()">{{ "app.curation.pictureSelection.retry" | message }}</button>
        </div>
      </ng-template>
    </template-host>
    <div *uiLet="selectedCount as count" class="bottom">
      <span>{{ "app.curation.pictureCount" | message: count }}</span>
      <button type="button" class="btn" [disabled]="count === 0" (click)="createBook()">{{ "app.curation.pictureSelection.continue" | message }}</button>
    </div>
    <curation-loading [loadingStatus]="curation.loadingStatusChanged$ | async">
      <button type="button" class="btn quiet" (click)="goBack()">{{ "app.curation.cancel" | message }}</button>
    </curation-loading>
  `,
  styleUrl: "../screen.css",
})
export class PictureSelection implements OnInit, OnDestroy {
  protected readonly curation = inject(CurationService);
  private readonly store = inject(CurationPictureStore);
  private readonly composer3 = inject(Composer3Service);
  private readonly route = inject(ActivatedRoute);
  private readonly router = inject(Router);
  private readonly location = inject(Location);
  private readonly leaving = CancelToken.source();

  protected view: "grid" | "single" | "failed" | null = null;
  protected index = 0;
  /** To the user, the large picture lies above the grid. */
  private readonly picture: nuvel.ui.Layer = {
    end: () => {
      nuvel.ui.layers.remove(this.picture);
      this.view = "grid";
      return "ended";
    },
  };

  protected get selectedCount(): number {
    return this.store.pictures.filter(({ isSelected }) => isSelected).length;
  }

  ngOnInit(): void {
    this.analyze();
  }

  ngOnDestroy(): void {
    this.leaving.cancel("The picture selection was left");
    nuvel.ui.layers.remove(this.picture);
    this.store.pictures = [];
  }

  protected async analyze(): Promise<void> {
    const { cartItem, eventIds } = this.route.snapshot.data;
    try {
      await this.composer3.setActiveCartItem(cartItem);
      const config = await this.curation.getCurationConfigurationForProduct(cartItem);
      this.store.pictures = await this.curation.loadAnalyzedPictures(
        eventIds,
        config,
        this.leaving.token,
      );
      this.view = "grid";
    } catch (reason) {
      if (!(reason instanceof Cancel)) this.view = "failed";
    }
  }

  protected showPicture(index: number): void {
    this.index = index;
    this.view = "single";
    nuvel.ui.layers.add(this.picture);
  }

  protected goBack(): void {
    if (this.view === "single") this.picture.end("back");
    else this.location.back();
  }

  protected async createBook(): Promise<void> {
    const cartItem = await this.curation.prepareSimpleBook(this.store.pictures);
    if (this.leaving.token.reason) return;
    const { BOOK_WIZARD_URL, BOOK_EDITOR_URL } = SimpleBookRoutes;
    const url = (await this.curation.hasWizard()) ? BOOK_WIZARD_URL : BOOK_EDITOR_URL;
    await this.router.navigate([url, getProductParameters(cartItem)], { replaceUrl: true });
  }
}
