/** The units of EXIF's resolutions, and smaller and larger ones that other formats need. */
export enum ResolutionUnit {
  UNDEFINED = 0,
  NONE = 1,
  IN = 2,
  CM = 3,
  MM = 4,
  UM = 5,
  M = 6,
}

export namespace ResolutionUnit {
  /** Dots per metre. A unit that gives no length leads to the default. */
  export function toDPM(
    resolution: number,
    unit: ResolutionUnit,
    defaultResolution = resolution,
  ): number {
    switch (unit) {
      case ResolutionUnit.IN:
        return (100 * resolution) / 2.54;
      case ResolutionUnit.CM:
        return 100 * resolution;
      case ResolutionUnit.MM:
        return 1000 * resolution;
      case ResolutionUnit.UM:
        return 1000 * resolution * 1000;
      case ResolutionUnit.M:
        return resolution;
      default:
        return defaultResolution;
    }
  }
}
