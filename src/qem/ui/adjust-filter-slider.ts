import type { AdjustFilter } from "../picedit/filters/filter";

type Setting = keyof ReturnType<AdjustFilter["getBorders"]>;

/** Controls one setting of a picture's adjust filter. A drag reaches the filter when it ends. */
export class AdjustFilterSlider extends nuvel.ui.Slider {
  static {
    nuvel.register(this, "qem.ui.AdjustFilterSlider");
  }

  private filter: AdjustFilter | null = null;
  private setting = this.getData("filterName") as Setting;
  private isHeld = false;

  constructor(element?: HTMLElement | string | null) {
    super(element);
    this.onStartChange().add(() => {
      this.isHeld = true;
    });
    this.on("endChange", this.write, this);
  }

  setFilter(filter: AdjustFilter, setting = this.setting): void {
    this.release();
    this.filter = filter;
    this.setting = setting;
    const { min, max } = filter.getBorders()[setting];
    this.setMin(min).setMax(max);
    filter.onChanged().add(this.read, this);
    this.read();
  }

  override destroy(): void {
    this.release();
    super.destroy();
  }

  /** A key's change has no end to wait for. */
  protected override changeValue(value: number): void {
    super.changeValue(value);
    nuvel.queue(this.finishKeyChange, this);
  }

  private finishKeyChange(): void {
    if (this.isHeld || this.isDestroyed()) return;
    this.write();
    this.onChangeEnd().trigger(this);
  }

  private read(): void {
    if (this.filter) this.setValue(this.filter.getOptionValue(this.setting));
  }

  private write(): void {
    this.isHeld = false;
    this.filter?.setOptionValue(this.setting, this.getValue());
  }

  private release(): void {
    if (!this.filter?.isDestroyed()) this.filter?.onChanged().remove(this.read, this);
  }
}
