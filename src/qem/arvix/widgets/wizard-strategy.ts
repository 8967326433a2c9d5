import { PictureQuantity, Strategy } from "../settings";
import "./widgets.css";

const text = (name: string, ...values: number[]) =>
  nuvel.message(`qem.arvix.bookWizardStrategy.${name}`, ...values);

function nameHandle(slider: nuvel.ui.Slider, name: string): void {
  slider.element.querySelector("[role=slider]")?.setAttribute("aria-label", name);
}

/** Lets the user choose how the size of the book is decided. */
export class WizardStrategy extends nuvel.ui.Component {
  static {
    nuvel.register(this, "qem.arvix.WizardStrategy");
  }

  private strategy: Strategy = Strategy.AUTOMATIC;
  private pictureQuantity: PictureQuantity = PictureQuantity.FEW;
  private pageCounts: readonly number[] = [];
  private pageCount = 0;
  private readonly selectBoxStrategy = new nuvel.ui.SelectBox();
  private readonly sliderPictureCount = new nuvel.ui.Slider();
  private readonly textPictureCount = new nuvel.ui.Component();
  private readonly sliderPageCount = new nuvel.ui.Slider();
  private readonly textPageCount = new nuvel.ui.Component();

  constructor(element?: HTMLElement | string | null) {
    super(element);
    const { selectBoxStrategy, sliderPictureCount, sliderPageCount } = this;
    selectBoxStrategy
      .addOption(String(Strategy.AUTOMATIC), text("automatic"))
      .addOption(String(Strategy.PICTURE_COUNT), text("pictureCount"))
      .addOption(String(Strategy.PAGE_COUNT), text("pageCount"));
    selectBoxStrategy.onChange().add((value) => this.setStrategy(Number(value) as Strategy));
    selectBoxStrategy.element.setAttribute("aria-label", text("label"));
    sliderPictureCount.setStep(1).setMin(PictureQuantity.FEW).setMax(PictureQuantity.MANY);
    sliderPictureCount
      .onChanged()
      .add((value) => this.setPictureQuantity(value as PictureQuantity));
    nameHandle(sliderPictureCount, text("pictureCount"));
    nameHandle(sliderPageCount, text("pageCount"));
    sliderPageCount.setStep(1).setMin(0).setMax(0);
    sliderPageCount.onChanged().add((i) => this.setPageCount(this.pageCounts, this.pageCounts[i]));
    this.append(selectBoxStrategy).append(sliderPictureCount).append(this.textPictureCount);
    this.append(sliderPageCount).append(this.textPageCount);
    this.update();
  }

  getStrategy(): Strategy {
    return this.strategy;
  }

  setStrategy(strategy: Strategy): void {
    this.strategy = strategy;
    this.update();
  }

  getPictureQuantity(): PictureQuantity {
    return this.pictureQuantity;
  }

  setPictureQuantity(quantity: PictureQuantity): void {
    this.pictureQuantity = quantity;
    this.update();
  }

  getPageCount(): number {
    return this.pageCount;
  }

  setPageCount(pageCounts: readonly number[], pageCount: number): void {
    this.pageCounts = pageCounts;
    this.pageCount = pageCount;
    this.update();
  }

  update(): void {
    const { strategy, pageCount, pageCounts } = this;
    if (!Object.values(Strategy).includes(strategy)) {
      throw new nuvel.IllegalStateError(`invalid strategy value: ${strategy}`);
    }
    this.selectBoxStrategy.setValue(String(strategy));
    this.sliderPictureCount.setValue(this.pictureQuantity);
    this.textPictureCount.setText(text(`pictureCount.${this.pictureQuantity}`));
    this.sliderPageCount.setMax(Math.max(0, pageCounts.length - 1));
    this.sliderPageCount.setValue(Math.max(0, pageCounts.indexOf(pageCount)));
    this.textPageCount.setText(text(pageCount === 1 ? "page" : "pages", pageCount));
    for (const part of [this.sliderPictureCount, this.textPictureCount]) {
      part.setShown(strategy === Strategy.PICTURE_COUNT);
    }
    for (const part of [this.sliderPageCount, this.textPageCount]) {
      part.setShown(strategy === Strategy.PAGE_COUNT);
    }
  }
}
