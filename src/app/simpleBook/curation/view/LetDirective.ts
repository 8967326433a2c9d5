import {
  Directive,
  Input,
  inject,
  type OnInit,
  TemplateRef,
  ViewContainerRef,
} from "@angular/core";

interface LetContext<Value> {
  $implicit: Value;
  uiLet: Value;
}

/** Gives a value a name in its template, which is shown whatever the value is. */
@Directive({ selector: "[uiLet]" })
export class LetDirective<Value> implements OnInit {
  private readonly template = inject(TemplateRef);
  private readonly container = inject(ViewContainerRef);
  private readonly context: Partial<LetContext<Value>> = {};

  static ngTemplateContextGuard<Value>(
    _: LetDirective<Value>,
    _context: unknown,
  ): _context is LetContext<Value> {
    return true;
  }

  @Input() set uiLet(value: Value) {
    this.context.$implicit = this.context.uiLet = value;
  }

  ngOnInit(): void {
    this.container.createEmbeddedView(this.template, this.context);
  }
}
