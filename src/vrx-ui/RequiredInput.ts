interface Checked {
  requiredInputs?: string[];
  ngAfterViewInit?(): void;
}

/** Warns when the input has no value once the view exists. Takes the place of the class's `ngAfterViewInit`. */
export function RequiredInput() {
  return (prototype: object, name: string): void => {
    const type: Checked = prototype;
    const names = [...(type.requiredInputs ?? []), name];
    type.requiredInputs = names;
    type.ngAfterViewInit = function () {
      for (const missing of names.filter((input) => !Reflect.get(this, input))) {
        console.log(
          `%c Please provide a value for the input ${missing} in ${this.constructor.name}.`,
          "color: #FFF; background: #AA2323;",
        );
      }
    };
  };
}
