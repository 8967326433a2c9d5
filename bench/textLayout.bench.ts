import Konva from "konva";
import { bench, describe } from "vitest";
import { DocumentLayout } from "@/duvane/text/DocumentLayout";
import { TextBlock } from "@/duvane/text/TextBlock";
import { TextDocument } from "@/duvane/text/TextDocument";
import { TextFragment } from "@/duvane/text/TextFragment";
import { TextStyle } from "@/duvane/text/TextStyle";
import roboto from "@/fonts/node_modules/@expo-google-fonts/roboto/400Regular/Roboto_400Regular.ttf?url";
import { FontFamily } from "@/zirca/font/FontFamily";
import { FontFile } from "@/zirca/font/FontFile";
import { FontStyle } from "@/zirca/font/FontStyle";
import { URI } from "@/zirca/URI";

const WIDTH = 400;
const WORDS = 5000;
const WORDS_PER_FRAGMENT = 5;
const FRAGMENTS_PER_BLOCK = 20;

const uri = URI.fromString(new URL(roboto, location.href).href);
const [font] = new FontFamily("Roboto", [new FontFile(uri, FontStyle.REGULAR)]).getFonts();
const styles = [new TextStyle(font, 12), new TextStyle(font, 16), new TextStyle(font, 20)];
await document.fonts.add(await new FontFace("Roboto", `url(${uri})`).load()).ready;

const words = Array.from({ length: WORDS }, (_, index) => {
  const letters = (index * 7919).toString(36);
  return letters.repeat(1 + (index % 3)).slice(0, 2 + (index % 9));
});

const split = <T>(items: readonly T[], size: number): T[][] =>
  Array.from({ length: Math.ceil(items.length / size) }, (_, index) =>
    items.slice(index * size, (index + 1) * size),
  );

/** Mixed styles in paragraphs of 100 words. */
async function createDocument(): Promise<TextDocument> {
  const fragments = split(words, WORDS_PER_FRAGMENT).map(
    (texts, index) => new TextFragment(`${texts.join(" ")} `, styles[index % styles.length]),
  );
  const text = new TextDocument(
    split(fragments, FRAGMENTS_PER_BLOCK).map((items) => new TextBlock(items)),
  );
  await text.loadFontMetrics();
  return text;
}

const text = await createDocument();
const layout = new DocumentLayout(text, WIDTH);
layout.getHeight();

const peer = (content: string) =>
  new Konva.Text({ text: content, width: WIDTH, fontFamily: "Roboto", fontSize: 16 });
const peerParagraphs = split(words, 100).map((paragraph) => paragraph.join(" "));
/** The document breaks only the paragraph that changes, so the peer gets no more than that. */
const peerText = peer(peerParagraphs[peerParagraphs.length / 2]);

describe("typing a letter into a paragraph of 100 words", () => {
  const fragment = text.getBlockAt(text.getLength() / 2).getFirstFragment()!;
  bench("a text document of mixed styles", () => {
    fragment.insertText("x", 3);
    layout.getHeight();
    fragment.removeText(3, 4);
    layout.getHeight();
  });

  const [before, after] = [peerText.text(), `x${peerText.text()}`];
  bench("Konva, in one style", () => {
    peerText.text(after);
    peerText.height();
    peerText.text(before);
    peerText.height();
  });
});

describe("laying out 5,000 words that were measured before", () => {
  bench("a text document of mixed styles", () => {
    new DocumentLayout(text.clone(), WIDTH).getHeight();
  });

  bench("Konva, in one style", () => {
    peer(peerParagraphs.join("\n")).height();
  });
});
