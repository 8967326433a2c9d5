import { createComponent } from "../ui/elements";

/** A modal dialog for one use: closing it destroys it. */
export class OneTimeDialog extends nuvel.ui.Dialog {
  constructor(titleKey: string) {
    super();
    this.setTitle(nuvel.message(titleKey)).setModal(true).setClosable(true);
    this.onHide().add(this.destroy, this);
  }

  addText(text: string): this {
    return this.append(createComponent("p", "", text));
  }

  /** A button that closes the dialog, after it has done what it is for. */
  addChoice(textKey: string, classes: string, choose?: () => void): this {
    const button = this.addButton(nuvel.message(textKey));
    if (classes) button.addClass(classes);
    button.onTrigger().add(() => {
      try {
        choose?.();
      } finally {
        if (!this.isDestroyed()) this.close();
      }
    });
    return this;
  }

  /** The dialog doesn't outlive what it acts on. */
  closeWith(owner: nuvel.Object): this {
    owner.onDestroyed().add(this.destroy, this);
    this.onDestroyed().add(() => owner.onDestroyed().remove(this.destroy, this));
    return this;
  }
}

export type Choice = readonly [textKey: string, classes: string, answer: boolean | null];

/** Asks with the texts `key.title` and `key.text`. Closing the dialog answers null. */
export function askQuestion(
  key: string,
  className: string,
  choices: readonly Choice[],
): Promise<boolean | null> {
  return new Promise((resolve) => {
    const dialog = new OneTimeDialog(`${key}.title`)
      .addClass(className)
      .addText(nuvel.message(`${key}.text`));
    for (const [textKey, classes, answer] of choices)
      dialog.addChoice(textKey, classes, () => resolve(answer));
    dialog.onDestroyed().add(() => resolve(null));
    dialog.open();
  });
}

export function showToast(key: string, ...args: (string | number)[]): void {
  qem.notification.showSimpleToast(nuvel.message(key, ...args)).done();
}

export function showFailureToast(key: string, ...args: (string | number)[]): void {
  qem.notification.showFailureToast(nuvel.message(key, ...args)).done();
}
