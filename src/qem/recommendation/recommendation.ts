interface CalculationAnswer {
  readonly result: string;
  /** From 0 to 1. */
  readonly progress: number;
  readonly next?: number | string;
}

/** Has the server pick and lay out the pictures of a cart item, step by step. */
export class Recommendation {
  static {
    nuvel.register(this, "qem.recommendation.Recommendation");
  }

  /** `share` is the part of the caller's whole progress that the calculation makes up. */
  constructor(
    private readonly cartItemId: number,
    private readonly share: number,
    private readonly onProgress: (progress: number) => void,
    private readonly onLayout: () => void,
  ) {}

  start(): Promise<void> {
    return this.chooseImages(0);
  }

  async calculationCallback({ result, progress, next = 0 }: CalculationAnswer): Promise<void> {
    this.onProgress(progress * this.share);
    if (result === "continue") {
      await this.chooseImages(next);
    } else if (result === "final") {
      await this.ask("layoutRecommendedProduct?");
      this.onLayout();
    } else {
      alert("error");
    }
  }

  private async chooseImages(next: number | string): Promise<void> {
    await this.calculationCallback(
      await this.ask(`chooseImages?next=${encodeURIComponent(next)}&`),
    );
  }

  private ask(request: string): Promise<CalculationAnswer> {
    return qem.get(
      `${qem.getSecureBaseUrl()}qem/recommendation/${request}cartItemId=${this.cartItemId}`,
    );
  }
}
