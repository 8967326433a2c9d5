import { RuntimeException } from "../core/errors";
import { register } from "../core/registry";

/** A picture that was damaged on its way from the file to the canvas. */
export abstract class DamagedPictureError extends RuntimeException {
  /** Names the kind of damage in the logs. */
  abstract readonly code: string;

  constructor(
    private readonly fileName: string,
    message: string,
    stack?: string,
  ) {
    super(message, null, stack);
  }

  /** What is stored of an error is less than the constructors of the kinds ask for. */
  static override revive(message: string, _cause: unknown, stack: string): DamagedPictureError {
    return Reflect.construct(DamagedPictureError, ["", message, stack], this);
  }

  getFileName(): string {
    return this.fileName;
  }
}

/** The decoder left a line as it was. */
export class ScanlineError extends DamagedPictureError {
  static {
    register(this, "nuvel.io.ScanlineError");
  }

  readonly code: string;

  constructor(
    fileName: string,
    private readonly index: number,
  ) {
    super(fileName, `Line ${index} was not decoded: ${fileName}`);
    this.code = index === 0 ? "FIRST_SCANLINE_ERROR" : "DUPLICATE_SCANLINE";
  }

  getIndex(): number {
    return this.index;
  }
}

export class IncompleteImageError extends DamagedPictureError {
  static {
    register(this, "nuvel.io.IncompleteImageError");
  }

  readonly code = "INCOMPLETE_IMAGE";

  constructor(fileName: string) {
    super(fileName, `The picture lacks lines: ${fileName}`);
  }
}

export class MonochromeImageError extends DamagedPictureError {
  static {
    register(this, "nuvel.io.MonochromeImageError");
  }

  readonly code = "MONOCHROME_IMAGE";

  constructor(fileName: string) {
    super(fileName, `The picture has a single colour: ${fileName}`);
  }
}

export class RedPatternError extends DamagedPictureError {
  static {
    register(this, "nuvel.io.RedPatternError");
  }

  readonly code = "RED_PATTERN";

  constructor(
    fileName: string,
    private readonly pattern: readonly (readonly boolean[])[],
  ) {
    super(fileName, `The picture is covered with a red pattern: ${fileName}`);
  }

  getPattern(): readonly (readonly boolean[])[] {
    return this.pattern;
  }
}

/** The canvas holds other colours than were drawn. */
export class FaultyImageError extends DamagedPictureError {
  static {
    register(this, "nuvel.io.FaultyImageError");
  }

  readonly code = "FAULTY_IMAGE";

  constructor(
    fileName: string,
    private readonly row: number,
  ) {
    super(fileName, `Row ${row} changed on the canvas: ${fileName}`);
  }

  getRow(): number {
    return this.row;
  }
}

/** Scaling turned the picture black. */
export class BlackImageError extends DamagedPictureError {
  static {
    register(this, "nuvel.io.BlackImageError");
  }

  readonly code = "BLACK_IMAGE";

  constructor(fileName: string) {
    super(fileName, `The picture turned black: ${fileName}`);
  }
}

/** Scaling made another picture of it. */
export class InconsistentCanvasError extends DamagedPictureError {
  static {
    register(this, "nuvel.io.InconsistentCanvasError");
  }

  readonly code = "CANVAS_ERROR";

  constructor(fileName: string) {
    super(fileName, `The picture changed while it was scaled: ${fileName}`);
  }
}
