import { ErrorHandler, Injectable } from "@angular/core";

/**
 * Hands what fails on the newer framework's watch to the page's own error handling, which tells the user and
 * makes reports. Promises that nobody waits for may fail with a line in the console, as anywhere on the page.
 */
@Injectable()
export class PageErrorHandler extends ErrorHandler {
  override handleError(error: unknown): void {
    if (isRejection(error)) {
      super.handleError(error);
      return;
    }
    // Thrown inside the framework's zone it would come back here.
    Zone.root.run(() =>
      setTimeout(() => {
        throw error;
      }, 0),
    );
  }
}

const isRejection = (error: unknown) => error instanceof Error && "rejection" in error;
