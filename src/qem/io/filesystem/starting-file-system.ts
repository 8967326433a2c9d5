import { type ListenerList, listOf } from "@/nuvel/core/listener-list";
import { NuvelObject } from "@/nuvel/core/object";
import type { PictureFileSystem } from "../file-system";

/** A file system over another one, which it starts when somebody first asks for it. */
export abstract class StartingFileSystem extends NuvelObject {
  private state: "idle" | "loading" | "ready" = "idle";

  /** Resolves with the events that this file system passes on as its own. */
  protected abstract start(): Promise<void>;

  init(onReady: () => void = () => {}, onFailure?: (error?: unknown) => void): void {
    if (this.state === "ready") {
      onReady();
      return;
    }
    const handleReady = () => {
      this.off("error", handleFailure);
      onReady();
    };
    const handleFailure = (_: unknown, error: unknown) => {
      // A caller who wants no word of failures goes on waiting: a later start may work.
      if (!onFailure) return;
      this.off("load", handleReady);
      onFailure(error);
    };
    this.one("load", handleReady);
    this.one("error", handleFailure);
    if (this.state === "idle") this.run();
  }

  private run(): void {
    this.state = "loading";
    this.start().then(
      () => {
        this.state = "ready";
        this.trigger("load");
      },
      (error) => {
        this.state = "idle";
        this.trigger("error", error);
      },
    );
  }

  onPrepareStarted(): ListenerList<null> {
    return listOf(this, "onPrepareStarted");
  }

  onPrepareFinished(): ListenerList<null> {
    return listOf(this, "onPrepareFinished");
  }

  protected passOnPreparations(
    source: Pick<PictureFileSystem, "onPrepareStarted" | "onPrepareFinished">,
  ) {
    source.onPrepareStarted().add(() => this.onPrepareStarted().trigger(null));
    source.onPrepareFinished().add(() => this.onPrepareFinished().trigger(null));
  }

  protected passOn(source: NuvelObject, ...types: readonly string[]): void {
    for (const type of types) source.on(type, (_, ...args) => this.trigger(type, ...args));
  }
}
