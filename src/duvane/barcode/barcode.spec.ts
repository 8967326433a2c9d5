import {
  BarcodeFormat,
  BinaryBitmap,
  HybridBinarizer,
  MultiFormatReader,
  RGBLuminanceSource,
} from "@zxing/library";
import { describe, expect, it, vi } from "vitest";
import { RGBAColor, RGBColor } from "@/zirca/Color";
import { FontFamily, registerFontFamily, unregisterFontFamily } from "@/zirca/font/FontFamily";
import { FontFile } from "@/zirca/font/FontFile";
import { FontStyle } from "@/zirca/font/FontStyle";
import { createCanvasContext2D, createImageData, waitForImage } from "@/zirca/graphics";
import { Insets } from "@/zirca/math/Insets";
import { URI } from "@/zirca/URI";
import type { SceneNode } from "../scene/SceneNode";
import { createTestFont } from "../testing/font";
import { createScene, Picture } from "../testing/scene";
import { Barcode } from "./Barcode";
import { BarcodeNode } from "./BarcodeNode";
import { QRCode } from "./QRCode";
import { QRCodeNode } from "./QRCodeNode";

const WHITE = new RGBColor(1, 1, 1);
const RED = new RGBColor(1, 0, 0);

/** What a scanner makes of a drawn scene. */
async function read(node: SceneNode, size: number): Promise<string> {
  const scene = createScene(node);
  await scene.preload(size, size);
  const context = createCanvasContext2D(size, size);
  expect(new Picture(scene, size, context).finished).toBe(true);
  const { data } = context.getImageData(0, 0, size, size);
  // A scanner sees transparent paper as white.
  const luminances = Uint8ClampedArray.from({ length: size * size }, (_, i) => {
    const alpha = data[4 * i + 3] / 255;
    return data[4 * i + 1] * alpha + 255 * (1 - alpha);
  });
  const bitmap = new BinaryBitmap(
    new HybridBinarizer(new RGBLuminanceSource(luminances, size, size)),
  );
  const result = new MultiFormatReader().decodeWithState(bitmap);
  return `${BarcodeFormat[result.getBarcodeFormat()]} ${result.getText()}`;
}

describe("a scanner reads", () => {
  it.each([
    ["auto", "Spread 12", "CODE_128 Spread 12"],
    ["ean13", "4006381333931", "EAN_13 4006381333931"],
    ["ean8", "96385074", "EAN_8 96385074"],
  ])("a barcode of the format %s", async (format, data, expected) => {
    const node = new BarcodeNode(300, 120, new Barcode(data, format));
    node.setPadding(new Insets(10)).setBackgroundColor(WHITE);
    expect(await read(node, 400)).toBe(expected);
  });

  it("a QR code of any characters", async () => {
    const node = new QRCodeNode(50, 50, new QRCode("Für Zoë: 写真 📷"));
    node.scale(6);
    node.setPadding(new Insets(4)).setBackgroundColor(WHITE);
    expect(await read(node, 400)).toBe("QR_CODE Für Zoë: 写真 📷");
  });
});

describe("a code", () => {
  it("is stored without its defaults", () => {
    const uri = URI.fromString("x.ttf");
    const family = new FontFamily("Some Font", [new FontFile(uri, FontStyle.REGULAR)]);
    registerFontFamily(family);
    const barcodes = [
      [new Barcode("X"), { data: "X" }],
      [
        new Barcode("X", "ean8", RED, family.getFonts()[0]),
        {
          data: "X",
          format: "ean8",
          color: "rgb(100%,0%,0%)",
          font: { family: "Some Font" },
        },
      ],
    ] as const;
    for (const [barcode, json] of barcodes) {
      expect(barcode.toJSON()).toEqual(json);
      expect(Barcode.fromJSON(json).equals(barcode)).toBe(true);
    }
    unregisterFontFamily(family);
    expect(barcodes[0][0].equals(barcodes[1][0])).toBe(false);

    const qrCode = new QRCode("X", 3, "H", RED);
    const json = { data: "X", type: 3, errorCorrectionLevel: "H", color: "rgb(100%,0%,0%)" };
    expect(qrCode.toJSON()).toEqual(json);
    expect(QRCode.fromJSON(json).equals(qrCode)).toBe(true);
    expect(QRCode.fromJSON({}).toJSON()).toEqual({ data: "" });
    expect(new QRCode("X").equals(new Barcode("X"))).toBe(false);
  });

  it("is rendered again only after a change", () => {
    const changed = vi.fn();
    const code = new QRCode("X");
    code.onChanged.connect(changed);
    const image = code.getImage();
    code
      .setData("X")
      .setColor(new RGBColor(0, 0, 0))
      .setType(0);
    expect(code.getImage()).toBe(image);
    expect(code.setColor(RED).getImage()).not.toBe(image);
    expect(changed).toHaveBeenCalledExactlyOnceWith(code);
  });

  it("has a pixel a module in its colour", async () => {
    const code = new QRCode("X", 2, "M", new RGBAColor(1, 0.5, 0, 1));
    const { data, width, height } = createImageData(await waitForImage(code.getImage()));
    expect([width, height]).toEqual([25, 25]);
    const pixel = (x: number, y: number) => data.slice(4 * (y * 25 + x), 4 * (y * 25 + x) + 4);
    for (const [x, y] of [
      [0, 0],
      [24, 0],
      [0, 24],
    ]) {
      expect([...pixel(x, y)]).toEqual([255, 128, 0, 255]);
    }
    expect([...pixel(1, 1)]).toEqual([0, 0, 0, 0]);
  });

  it("waits for the font of its digits", async () => {
    const font = createTestFont("Digits");
    const uninstall = font.getFamily().install(document);
    const create = () => new Barcode("96385074", "ean8", RED, font);
    const barcode = create();
    const scene = createScene(new BarcodeNode(40, 40, barcode));
    expect(new Picture(scene).finished).toBe(false);
    await scene.preload();
    await document.fonts.load("10px Digits");
    expect(barcode.getImage().src).toBe(create().getImage().src);
    uninstall();
  });

  it("shows its letters down to their lowest edge", async () => {
    const image = await waitForImage(new Barcode("gy").getImage());
    const { data, width, height } = createImageData(image);
    const lastRow = data.slice(4 * width * (height - 1)).filter((_, i) => i % 4 === 3);
    expect(Math.max(...lastRow)).toBeLessThan(255);
  });

  it("that can't be rendered leaves its background, and fails to preload", async () => {
    const log = vi.spyOn(console, "error").mockImplementation(() => {});
    const node = new BarcodeNode(20, 20, new Barcode("no digits", "ean13"));
    node.setBackgroundColor(RED);
    const scene = createScene(node);
    const picture = new Picture(scene);
    expect([picture.finished, picture.at(0, 0)]).toEqual([true, "255 0 0 255"]);
    expect(log).toHaveBeenCalledExactlyOnceWith(
      expect.stringMatching(/^Unable to render barcode: BarcodeException: .*no digits/),
    );
    log.mockRestore();
    await expect(scene.preload()).rejects.toMatchObject({ name: "BarcodeException" });
    await expect(
      createScene(new QRCodeNode(20, 20, new QRCode("x".repeat(99), 1))).preload(),
    ).rejects.toBeDefined();
  });
});

it.each([
  [0.4, "blurs"],
  [0.5, "keeps"],
])("a QR code at the scale %d %s the edges of its modules", async (scale, expected) => {
  const node = new QRCodeNode(50, 50, new QRCode("X", 2));
  node.scale(scale);
  const scene = createScene(node);
  await scene.preload(40, 40);
  const context = createCanvasContext2D(40, 40);
  new Picture(scene, 40, context);
  const { data } = context.getImageData(0, 0, 40, 40);
  const isSharp = data.every((value, i) => i % 4 !== 3 || value === 0 || value === 255);
  expect(isSharp ? "keeps" : "blurs").toBe(expected);
});
