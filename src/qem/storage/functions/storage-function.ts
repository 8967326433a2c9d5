import { paths } from "../../core/paths";
import {
  type FunctionRecord,
  type FunctionResultRecord,
  Modality,
  type ModifiedItemRecord,
  NodeType,
  ParameterType,
  QEM_FUNCTION,
} from "../../records/storage";
import type { Node } from "../node";
import { FunctionDialog } from "./function-dialog";
import { FunctionResult, FunctionResultDialog } from "./function-result";
import { BrowserLinkParameter, ButtonParameter } from "./page-parameters";
import { Parameter } from "./parameter";
import { PasswordParameter, TextParameter } from "./text-parameter";

/** Where a function finds the nodes that it has changed. */
export interface NodeDirectory {
  getNode(itemId: string): Node | undefined;
  getRootService(serviceId: string): Node | undefined;
}

const PARAMETER_CLASSES = new Map<string, typeof Parameter>([
  [ParameterType.TEXT, TextParameter],
  [ParameterType.PASSWORD, PasswordParameter],
  [ParameterType.BUTTON, ButtonParameter],
  [ParameterType.BROWSER_LINK, BrowserLinkParameter],
]);

/** Something that can be done with a node of the online storage. */
export class StorageFunction {
  static {
    nuvel.register(this, "qem.storage.StorageFunction");
  }

  static readonly TYPE_QEM_FUNCTION = QEM_FUNCTION;

  private readonly parameters: readonly Parameter[];

  constructor(
    protected readonly record: FunctionRecord,
    protected readonly directory: NodeDirectory = qem.storage.storageService,
  ) {
    this.parameters = (record.parameters ?? []).map(
      (parameter) => new (PARAMETER_CLASSES.get(parameter.type) ?? Parameter)(parameter),
    );
  }

  static fromObject(record: FunctionRecord, directory?: NodeDirectory): StorageFunction {
    return new (record.type === QEM_FUNCTION ? QEMFunction : StorageFunction)(record, directory);
  }

  getType(): string {
    return this.record.type;
  }

  /** Classifies the function, and names its style classes. */
  getFunctionClass(): string {
    return this.record.functionClass;
  }

  getTitle(): string {
    return this.record.title;
  }

  getDescription(): string {
    return this.record.description ?? "";
  }

  getRegistryKey(): string {
    return this.record.registryKey;
  }

  getSourceId(): string | null {
    return this.record.sourceId ?? null;
  }

  getParameters(): readonly Parameter[] {
    return this.parameters;
  }
}

/** A function that the platform server performs. */
export class QEMFunction extends StorageFunction {
  static {
    nuvel.register(this, "qem.storage.QEMFunction");
  }

  isSecure(): boolean {
    return this.record.secure ?? false;
  }

  getVisibleParameters(): Parameter[] {
    return this.getParameters().filter((parameter) => parameter.isVisible());
  }

  exec(): void {
    if (this.getVisibleParameters().length === 0) {
      this.postFunction(this.getParameters()).done();
      return;
    }
    const dialog = forOneUse(new FunctionDialog()).setStorageFunction(this);
    dialog.open(() => this.postFunction(this.getParameters(), dialog).done());
  }

  /** A refusal leaves the dialog open, so that the user can correct what they typed. */
  async postFunction(
    parameters: readonly Parameter[],
    dialog?: FunctionDialog,
  ): Promise<FunctionResult> {
    const base = this.isSecure() ? qem.getSecureBaseUrl() : "";
    const path = paths.storage.performFunction(encodeURIComponent(this.getRegistryKey()));
    const postData = Object.fromEntries(
      parameters
        .filter((parameter) => parameter.getUserValue() !== null)
        .map((parameter) => [parameter.getName(), [parameter.getUserValue()]]),
    );
    dialog?.setWaiting(true);
    let result: FunctionResult;
    try {
      result = FunctionResult.fromObject(
        await qem.post<FunctionResultRecord>(base + path, postData),
      );
    } catch (error) {
      qem.notification.showFailureToast(nuvel.message("qem.storage.functionFailed")).done();
      throw new nuvel.FatalError("Can't perform function", error);
    } finally {
      dialog?.setWaiting(false);
    }
    if (!result.isError()) dialog?.close();
    forOneUse(new FunctionResultDialog()).setFunctionResult(result).open();
    this.updateModifiedItems(result.getModifiedItems());
    return result;
  }

  /** Only the widest kind of change is announced: loading it again covers the others. */
  updateModifiedItems(items: readonly ModifiedItemRecord[]): void {
    const { directory } = this;
    const getServiceIds = (modality: Modality) =>
      items
        .filter((item) => item.itemType === NodeType.ALBUM_SERVICE && item.modality === modality)
        .map((item) => item.itemId);
    const announceContent = (service: Node | undefined) =>
      service?.trigger("serviceContentModified", service.getItemId());

    const withData = getServiceIds(Modality.DATA);
    const withContent = getServiceIds(Modality.CONTENT);
    if (withData.length > 0) {
      directory.getNode(withData[0])?.trigger("serviceDataModified", withData);
    } else if (withContent.length > 0) {
      withContent.map((id) => directory.getNode(id)).forEach(announceContent);
    } else if (getServiceIds(Modality.META_DATA).length > 0) {
      throw new nuvel.UnsupportedOperationError("Not yet implemented!");
    } else {
      // All are looked up first: the first announcement empties the directory.
      items
        .map(({ itemId }) => directory.getNode(itemId))
        .map((node) => node && directory.getRootService(node.getServiceId()))
        .forEach(announceContent);
    }
  }
}

function forOneUse<D extends nuvel.ui.Dialog>(dialog: D): D {
  return dialog.one("popupClose", () => setTimeout(() => dialog.destroy()));
}
