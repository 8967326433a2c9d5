const settings = nuvel.config.getSubConfig("qem.composer.hud");
const tokens = new Map<string, string>();

/** A colour of the application's look. Remembered, since asking the document costs a style pass. */
function getToken(name: string, fallback: string): string {
  const color =
    tokens.get(name) ?? getComputedStyle(document.documentElement).getPropertyValue(name).trim();
  if (color) tokens.set(name, color);
  return color || fallback;
}

const getSelectColor = () => getToken("--select", "#397af2");
const getActiveColor = () => getToken("--ink", "#24302c");
const getPaperColor = () => getToken("--paper", "#fff");

const ROTATE_ICON = "M50 36A25 25 0 1 1 41 9L47 2 54 24 31 22 36 16A17 17 0 1 0 42 34Z";
const SIZE_ICON = "M0 10H40M8 3 0 10 8 17M32 3 40 10 32 17";
const ANGLE_ICON = "M30 0 0 30H40M22 30A22 22 0 0 0 15.5 14.5";

/** The overlay's settings, read anew whenever they are asked for. Lengths are pixels. */
export class HudConfig {
  getSnapLines = () => settings.getBoolean("snapLines", true);
  /** Millimetres from the page's edges. */
  getSnapPageBorder = () => settings.getFloat("snapPageBorder", 0);
  isAntennaRotate = () => settings.getBoolean("antennaRotate", false);
  getRotateAntennaLength = () => settings.getFloat("rotateAntennaLength", 36);
  /** Null leaves it to the element's size. */
  isZoomInToolbar = () => settings.getOptBoolean("zoomInToolbar");
  getRotateHandleIcon = () => settings.getString("rotateHandleIcon", ROTATE_ICON);
  getSnapLineColor1 = () => nuvel.Color.fromString(settings.getString("snapLineColor1", "#e91e8c"));
  getSnapLineColor2 = () => nuvel.Color.fromString(settings.getString("snapLineColor2", "#ff7ac0"));
  getSizeSnapIcon = () => settings.getString("sizeSnapIcon", SIZE_ICON);
  getAngleSnapIcon = () => settings.getString("angleSnapIcon", ANGLE_ICON);
  getPageMarkerSize = () => settings.getFloat("pageMarkerSize", 10);
  getFrameColor = () => settings.getString("frameColor", getSelectColor());
  getFrameOutlineColor = () => settings.getString("frameOutlineColor", getPaperColor());
  getFrameWidth = () => settings.getFloat("frameWidth", 2);
  getFrameOutlineWidth = () => settings.getFloat("frameOutlineWidth", 0.5);
  getFramePadding = () => settings.getFloat("framePadding", 0);
  getHandleColor = () => settings.getString("handleColor", getSelectColor());
  getActiveHandleColor = () => settings.getString("activeHandleColor", getActiveColor());
  getHandleIconColor = () => settings.getString("handleIconColor", getPaperColor());
  getRotateHandleColor = () => settings.getString("rotateHandleColor", getSelectColor());
  getActiveRotateHandleColor = () =>
    settings.getString("activeRotateHandleColor", getActiveColor());
  getRotateHandleInnerRadius = () => settings.getFloat("rotateHandleInnerRadius", 15);
  getRotateHandleOuterRadius = () => settings.getFloat("rotateHandleOuterRadius", 19);
  getTouchHandleZoom = () => settings.getFloat("touchHandleZoom", 1.5);
  /** An antenna below the element needs room above the toolbar. */
  getToolbarDistance = () =>
    settings.getFloat(
      "toolbarDistance",
      20 + (this.isAntennaRotate() ? this.getRotateAntennaLength() : 0),
    );
}

export const hudConfig = new HudConfig();
