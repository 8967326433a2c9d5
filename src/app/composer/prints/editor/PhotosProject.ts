/** What the script of the macOS container adds to the platform client. */
interface MacNamespace {
  readonly osx: {
    readonly osxProjectExtension: {
      loadPrintsProject(): Promise<qem.cart.PhotoCartItem[]>;
      saveProjectData(data: object): Promise<void>;
    };
  };
}

/** The prints as the project of the Mac's photo application keeps them. */
export class PhotosProject {
  /** Until then, writing would replace the stored prints by none. */
  private isInitialized = false;

  constructor(
    private readonly prints: qem.prints.Prints,
    private readonly extension = (qem as unknown as MacNamespace).osx.osxProjectExtension,
  ) {}

  async initialize(importsPrints: boolean): Promise<void> {
    try {
      if (importsPrints) this.prints.importPrints(await this.extension.loadPrintsProject());
    } catch (error) {
      console.error(`[Photos Project] Error while importing prints: ${error}`);
    }
    this.isInitialized = true;
  }

  save(): void {
    if (!this.isInitialized) return;
    this.extension
      .saveProjectData(this.prints.exportPrints())
      .catch((error) => console.error("[Photos Project] Error while saving prints:", error));
  }
}
