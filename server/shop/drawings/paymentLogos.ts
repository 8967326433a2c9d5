import { svg } from "./svg";

const card = (x: number, content: string) =>
  `<svg x="${x}" width="48" height="32"><rect x=".5" y=".5" width="47" height="31" rx="5" fill="#fff" stroke="#e3dfd7"/>${content}</svg>`;

/** Bank card, transfer, invoice. */
export const paymentLogos = svg(
  160,
  32,
  card(
    0,
    '<path fill="#24302c" d="M1 8h46v6H1z"/><path stroke="#5a6661" stroke-width="2" d="M7 22h14"/>',
  ) +
    card(
      56,
      '<path fill="none" stroke="#1f6f5c" stroke-width="2" d="M12 12h22l-5-5m7 13H14l5 5"/>',
    ) +
    card(
      112,
      '<path fill="none" stroke="#5a6661" stroke-width="2" d="M16 6h16v20H16zm4 6h8m-8 4h8m-8 4h5"/>',
    ),
);
