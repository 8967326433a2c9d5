import { Directive, Input, type OnDestroy, type OnInit } from "@angular/core";
import type { Signal } from "@/zirca/Signal";
import type { TransactionManager } from "@/zirca/undo/TransactionManager";
import type { Page } from "../composition/Page";
import type { PageElement } from "../composition/PageElement";
import { Connections } from "../editor/Connections";
import type { Editor } from "../editor/Editor";
import type { ComposerComponent } from "./ComposerComponent";

export type Triggers = readonly (Signal<unknown> | undefined)[];

/** The base of everything that acts on the editor of a `composer` element. */
@Directive()
export abstract class ComposerDirective implements OnInit, OnDestroy {
  @Input() composer!: ComposerComponent;

  /** They end with the directive. */
  protected readonly connections = new Connections();

  ngOnInit(): void {
    this.init();
  }

  ngOnDestroy(): void {
    this.connections.clear();
    this.destroy();
  }

  /** Runs when the inputs are set. */
  init(): void {}

  destroy(): void {}

  getEditor(): Editor {
    return this.composer.getEditor();
  }

  getTransactionManager(): TransactionManager | null {
    return this.getEditor().getTransactionManager();
  }

  commit(): void {
    this.getTransactionManager()?.commit();
  }

  getSelectedElements(): PageElement[] {
    return this.getEditor().getSelectedElements();
  }

  getSelectedElement(): PageElement | null {
    return this.getEditor().getSelectedElement();
  }

  getSelectedPages(): Page[] {
    return this.getEditor().getSelectedPages();
  }

  getTargetPage(): Page | null {
    return this.getEditor().getTargetPage();
  }

  getTargetPages(): Page[] {
    return this.getEditor().getTargetPages();
  }

  /** Runs `update` now and on each of the signals, maybe outside Angular's zone. */
  protected follow(triggers: Triggers, update: () => void): void {
    for (const trigger of triggers) if (trigger) this.connections.add(trigger, update);
    update();
  }
}
