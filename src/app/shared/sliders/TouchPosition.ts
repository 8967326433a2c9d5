/** A pointer as a ring sees it. Lengths are pixels on the screen. */
export class TouchPosition {
  readonly centerX: number;
  readonly centerY: number;
  readonly relativeX: number;
  readonly relativeY: number;

  constructor(
    private readonly element: Element,
    private readonly tolerance: number,
    { clientX, clientY }: Pick<MouseEvent, "clientX" | "clientY">,
  ) {
    const box = element.getBoundingClientRect();
    this.centerX = box.width / 2;
    this.centerY = box.height / 2;
    this.relativeX = clientX - box.left;
    this.relativeY = clientY - box.top;
  }

  /** Radians, clockwise from the top. */
  get sliderAngle(): number {
    const angle = Math.atan2(this.relativeX - this.centerX, this.centerY - this.relativeY);
    return (angle + 2 * Math.PI) % (2 * Math.PI);
  }

  /** Whether the pointer is on the ring, give or take the tolerance. */
  isWithinSliderRange(): boolean {
    const ring = this.element.querySelector('[id="mainCircle"]') ?? this.element;
    const { width, height } = ring.getBoundingClientRect();
    const distance = Math.hypot(this.relativeX - this.centerX, this.relativeY - this.centerY);
    return Math.abs(distance - Math.min(width, height) / 2) <= this.tolerance;
  }
}
