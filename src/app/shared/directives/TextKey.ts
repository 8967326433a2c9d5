import { directive, inject } from "../../utils/bridge/marks";
import { type TextArgument, toTextArgument } from "../text/textArgument";

/**
 * Keeps the element's text at a message with its arguments, which come as a list in "text-args" or one by one
 * in "text-arg0", "text-arg1" and so on.
 */
@directive({ bindToController: { textKey: "<", args: "<?textArgs" } })
@inject("$element", "$scope", "$attrs")
export class TextKey {
  textKey?: string;
  args?: TextArgument[];

  constructor(
    private readonly element: JQuery,
    private readonly scope: angular.IScope,
    private readonly attributes: angular.IAttributes,
  ) {}

  $onInit(): void {
    const { scope, attributes } = this;
    for (let index = 0; attributes[`textArg${index}`]; index++) {
      scope.$watch(attributes[`textArg${index}`], (value) => this.watchArg(index, value));
    }
    scope.$watch(
      () => this.textKey,
      (key) => {
        if (!key) console.warn(`missing text key: "${key}". Element:`, this.element[0]);
        this.renderTextContent();
      },
    );
    scope.$watch(
      () => this.args,
      () => this.renderTextContent(),
    );
  }

  watchArg(index: number, value: unknown): void {
    this.args ??= [];
    this.args[index] = toTextArgument(value, index, this.textKey);
    this.renderTextContent();
  }

  renderTextContent(): void {
    const text = this.textKey && nuvel.message(this.textKey, ...(this.args ?? []));
    this.element.text(text || "");
  }
}
