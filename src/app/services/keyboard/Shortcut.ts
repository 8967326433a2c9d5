/** What older browsers call these keys. */
const olderKeyNames: Readonly<Record<string, string>> = {
  Del: "Delete",
  Right: "ArrowRight",
  Left: "ArrowLeft",
  Up: "ArrowUp",
  Down: "ArrowDown",
};

/** A key that runs something, whatever modifiers are held, or only together with the given one. */
export class Shortcut {
  constructor(
    /** The owner, who removes all its shortcuts at once. */
    readonly context: object,
    private readonly handler: () => void,
    private readonly key: string,
    private readonly modifier?: "Control" | "Meta" | "Shift" | "Alt",
  ) {}

  /** Whether the event was this shortcut, which then has run. */
  execute(event: KeyboardEvent): boolean {
    const key = olderKeyNames[event.key] ?? event.key;
    if (key.toLowerCase() !== this.key.toLowerCase()) return false;
    if (this.modifier && !event.getModifierState(this.modifier)) return false;
    event.preventDefault();
    this.handler();
    return true;
  }
}
