export type Triggers = qem.popupwindow.PopupTriggers | null | undefined;
export type Bounds = nuvel.Rectangle | nuvel.Dimension | nuvel.Insets;

const { getMatchPattern, getSuccessPattern } = qem.popupwindow;

export class NativePopupWindow extends qem.popupwindow.AbstractPopupWindow {
  protected getMatchPattern(triggers: Triggers): string {
    return getMatchPattern(triggers ?? {});
  }

  /** The patterns also match the empty text, which stands for no URL. */
  protected isTrigger(url: string, triggers: Triggers): boolean {
    return url !== "" && new RegExp(this.getMatchPattern(triggers)).test(url);
  }

  protected endAt(url: string, triggers: Triggers): void {
    this.endByTrigger(new RegExp(getSuccessPattern(triggers ?? {})).test(url));
  }
}
