import { computed, effect, inject, type Signal, signal, untracked } from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import type { Composition } from "@/composer/composition/Composition";
import type { Editor } from "@/composer/editor/Editor";
import type { ComposerComponent } from "@/composer/screen/ComposerComponent";
import { CssUtilsService } from "../../services/platform/CssUtilsService";

export type ComposerInput = ComposerComponent | null | undefined;

type Source = { subscribe(handler: () => void): { unsubscribe(): void } } | null | undefined;

/** Calls the handler at each emission. The sources follow the inputs they are taken from, and end with the owner. */
export function listen(getSources: () => readonly Source[], handler: () => void): void {
  effect((onCleanup) => {
    for (const source of getSources()) {
      const subscription = untracked(() => source?.subscribe(() => untracked(handler)));
      onCleanup(() => subscription?.unsubscribe());
    }
  });
}

/** A value of the design model as a signal: read again when a source emits, or a signal that it uses changes. */
export function observe<T>(getSources: () => readonly Source[], read: () => T): Signal<T> {
  const revision = signal(0);
  listen(getSources, () => revision.update((count) => count + 1));
  return computed(() => {
    revision();
    return read();
  });
}

/** The editor of a host, and its composition, which a change of a product option may replace. */
export function followEditor(composer: Signal<ComposerInput>): {
  readonly editor: Signal<Editor | null>;
  readonly composition: Signal<Composition | null>;
} {
  const editor = computed(() => composer()?.getEditor() ?? null);
  const composition = observe(
    () => [editor()?.onSetComposition],
    () => editor()?.getComposition() ?? null,
  );
  return { editor, composition };
}

export function injectIsDesktop(): Signal<boolean> {
  return toSignal(inject(CssUtilsService).isMediumLandscape$, { requireSync: true });
}

export function injectIsPortrait(): Signal<boolean> {
  return toSignal(inject(CssUtilsService).isPortrait$, { requireSync: true });
}
