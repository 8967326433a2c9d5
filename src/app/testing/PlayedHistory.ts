import { PlatformLocation } from "@angular/common";

interface PlayedEntry {
  readonly state: unknown;
  readonly url: string;
  /** Stays while the entry is written anew. */
  readonly id: number;
}

type Listener = (event: PopStateEvent) => unknown;

/** The history of one tab, in place of the browser's, which a test can't empty. It outlives a reload of the page. */
export class PlayedHistory {
  private entries: readonly PlayedEntry[] = [{ state: null, url: "", id: 0 }];
  private place = 0;
  private lastId = 0;
  private listeners: Listener[] = [];
  private readonly real = Object.getOwnPropertyDescriptor(window, "history")!;

  constructor() {
    Object.defineProperty(window, "history", { configurable: true, value: this });
  }

  end(): void {
    Object.defineProperty(window, "history", this.real);
  }

  get state(): unknown {
    return this.entries[this.place]?.state;
  }

  /** From the "#" on. */
  get url(): string {
    return this.entries[this.place]?.url ?? "";
  }

  get length(): number {
    return this.entries.length;
  }

  get index(): number {
    return this.place;
  }

  get id(): number {
    return this.findId(0) ?? 0;
  }

  findId(steps: number): number | undefined {
    return this.entries[this.place + steps]?.id;
  }

  pushState(state: unknown, _title: string, url: string): void {
    const entry = this.createEntry(state, url, ++this.lastId);
    this.entries = [...this.entries.slice(0, ++this.place), entry];
  }

  replaceState(state: unknown, _title: string, url: string = this.url): void {
    this.entries = this.entries.with(this.place, this.createEntry(state, url, this.id));
  }

  private createEntry(state: unknown, url: string, id: number): PlayedEntry {
    return { state: structuredClone(state), url: url.replace(/^[^#]*/, ""), id };
  }

  /** As the browser, it answers later. */
  go(steps: number): void {
    setTimeout(() => {
      if (!this.entries[this.place + steps] || steps === 0) return;
      this.place += steps;
      const event = new PopStateEvent("popstate", { state: this.state });
      for (const listener of this.listeners) listener(event);
    });
  }

  back(): void {
    this.go(-1);
  }

  forward(): void {
    this.go(1);
  }

  /** The page goes, with all that listened. */
  unload(): void {
    this.listeners = [];
  }

  listen(listener: Listener): void {
    this.listeners.push(listener);
  }
}

/** The address of the same tab, as Angular reads and writes it. */
export class PlayedLocation extends PlatformLocation {
  readonly protocol = "https:";
  readonly hostname = "shop.example";
  readonly port = "";
  readonly pathname = "/";
  readonly search = "";

  constructor(private readonly entries: PlayedHistory) {
    super();
  }

  get hash(): string {
    return this.entries.url;
  }

  get href(): string {
    return `https://shop.example/${this.hash}`;
  }

  getBaseHrefFromDOM(): string {
    return "/";
  }

  getState(): unknown {
    return this.entries.state;
  }

  onPopState(listener: Listener): VoidFunction {
    this.entries.listen(listener);
    return () => {};
  }

  onHashChange(): VoidFunction {
    return () => {};
  }

  pushState(...entry: Parameters<PlayedHistory["pushState"]>): void {
    this.entries.pushState(...entry);
  }

  replaceState(...entry: Parameters<PlayedHistory["replaceState"]>): void {
    this.entries.replaceState(...entry);
  }

  back(): void {
    this.entries.back();
  }

  forward(): void {
    this.entries.forward();
  }

  override historyGo(steps = 0): void {
    this.entries.go(steps);
  }
}
