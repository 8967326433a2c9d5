import type { Fonts } from "../../text/Fonts";
import { payments } from "../checkout";
import { lettering, svg } from "./svg";

const [ICON, GAP, SPACE, TEXT] = [48, 8, 24, 15];

/** By the method's name. */
const signs: Readonly<Record<string, string>> = {
  CARD: '<path fill="#24302c" d="M1 8h46v6H1z"/><path stroke="#5a6661" stroke-width="2" d="M7 22h14"/>',
  TRANSFER: '<path fill="none" stroke="#1f6f5c" stroke-width="2" d="M12 12h22l-5-5m7 13H14l5 5"/>',
  INVOICE:
    '<path fill="none" stroke="#5a6661" stroke-width="2" d="M16 6h16v20H16zm4 6h8m-8 4h8m-8 4h5"/>',
};

/** The payment methods in a row, each with its name. */
export function drawPaymentLogos(fonts: Fonts): string {
  let x = 0;
  const logos = payments.map(({ name, title }) => {
    const width = fonts.get("Roboto").getAdvanceWidth(title, TEXT);
    const start = x + ICON + GAP;
    const logo =
      `<svg x="${x}" width="48" height="32"><rect x=".5" y=".5" width="47" height="31" rx="5" fill="#fff" stroke="#e3dfd7"/>${signs[name] ?? ""}</svg>` +
      lettering(fonts, title, {
        family: "Roboto",
        size: TEXT,
        x: start + width / 2,
        y: 21,
        fill: "#5a6661",
      });
    x = start + width + SPACE;
    return logo;
  });
  return svg(Math.ceil(x - SPACE), 32, logos.join(""));
}
