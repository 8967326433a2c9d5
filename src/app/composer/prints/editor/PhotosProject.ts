/** What the script of the macOS container adds to the platform client. */
interface MacNamespace {
  readonly osx: {
    readonly osxProjectExtension: {
      /** Prints that aren't offered stay in the project unseen. */
      loadPrintsProject(
        isOffered: (print: qem.cart.PhotoCartItem) => boolean,
      ): Promise<qem.cart.PhotoCartItem[]>;
      saveProjectData(data: object): Promise<void>;
    };
  };
}

/** The prints as the project of the Mac's photo application keeps them. */
export class PhotosProject {
  /** Until the project has been read, writing would replace the stored prints by none. */
  private isRead = false;

  constructor(
    private readonly prints: qem.prints.Prints,
    private readonly extension = (qem as unknown as MacNamespace).osx.osxProjectExtension,
  ) {}

  async initialize(importsPrints: boolean): Promise<void> {
    const { prints } = this;
    // On the way back from the cart, the order has them already.
    const isNewOrder = prints.getAllPrints().length === 0;
    try {
      const stored = await this.extension.loadPrintsProject(
        (print) => prints.getFormatById(print.getProduct().getId()) !== null,
      );
      if (importsPrints && isNewOrder) prints.importPrints(stored);
      this.isRead = true;
    } catch (error) {
      console.error(`[Photos Project] Error while importing prints: ${error}`);
    }
  }

  save(): void {
    if (!this.isRead) return;
    this.extension
      .saveProjectData(this.prints.exportPrints())
      .catch((error) => console.error("[Photos Project] Error while saving prints:", error));
  }
}
