import {
  ApplicationRef,
  type ComponentRef,
  createComponent,
  Injectable,
  inject,
  type Type,
  type ViewContainerRef,
} from "@angular/core";

export interface ComponentRequest<T> {
  readonly componentType: Type<T>;
  /** Written straight to the instance: such a component has no signal inputs and hears of no changes. */
  readonly inputs?: Partial<T>;
  /** The nodes for each of its content slots. */
  readonly childNodes?: Node[][];
  /** Without one, the caller puts the component's element into the page. */
  readonly viewContainerRef?: ViewContainerRef;
  readonly forceDetectChanges?: boolean;
}

/** Creates components outside any template. The caller destroys them. */
@Injectable({ providedIn: "root" })
export class DynamicComponentsService {
  private readonly application = inject(ApplicationRef);

  createComponent<T extends object>(request: ComponentRequest<T>): ComponentRef<T> {
    const component = this.create(request);
    const inputs = Object.entries(request.inputs ?? {}).filter(([, value]) => value !== undefined);
    Object.assign(component.instance, Object.fromEntries(inputs));
    if (request.forceDetectChanges) component.hostView.detectChanges();
    else if (inputs.length > 0) component.hostView.markForCheck();
    return component;
  }

  private create<T>(request: ComponentRequest<T>): ComponentRef<T> {
    const { componentType, childNodes: projectableNodes, viewContainerRef: container } = request;
    if (container) {
      const { injector } = container;
      return container.createComponent(componentType, { index: 0, injector, projectableNodes });
    }
    const environmentInjector = this.application.injector;
    const component = createComponent(componentType, { environmentInjector, projectableNodes });
    this.application.attachView(component.hostView);
    return component;
  }
}
