import "@/qem/testing/late";
import { describe, expect, it, onTestFinished } from "vitest";
import {
  composeViews,
  createFrame,
  createPage,
  createPicture,
  createSticker,
  createText,
} from "../../testing/designs";
import { EditorDriver, getBox, type Spot } from "../testing/editor-driver";

const FREE = { shiftKey: true };

/** A spread of 380 × 280 mm at one pixel a millimetre. The selected frame spans 40…120 and 70…130. */
function open() {
  const frame = createFrame([80, 100, 80, 60], createPicture("a", 3000, 1500));
  const other = createFrame([100, 230, 120, 40], createPicture("b"));
  const pages = [createPage(190, 280, frame, other), createPage(190, 280)];
  const driver = new EditorDriver(composeViews(pages));
  driver.editor.setSelectedElements([frame]);
  return { driver, editor: driver.editor, frame, other, pages };
}

it.each([
  ["under a text", createText, 100, false],
  ["above a text at the foot of the page, whose words it would cover", createText, 268, true],
  ["above a sticker there", createSticker, 268, true],
])("the toolbar hangs %s", async (_, create, y, isAbove) => {
  const element = create([95, y, 80, 16], "Mamie");
  const { editor } = new EditorDriver(composeViews([createPage(190, 280, element)]));
  editor.setSelectedElements([element]);
  const toolbar = document.querySelector("[class*=-toolbars-]")!;
  const measure = () => {
    const { top, bottom } = toolbar.getBoundingClientRect();
    return [top > 0 && bottom < editor.mapY(y - 8), top > editor.mapY(y + 8)];
  };
  await expect.poll(measure).toEqual([isAbove, !isAbove]);
});

it("the click that ends a tap finds no button where the last toolbar was", async () => {
  const { editor, other } = open();
  const button = document.querySelector(".mirror-button")!;
  const findButton = ({ x, y }: DOMRect) =>
    document.elementFromPoint(x + 5, y + 5)?.closest("button");
  await expect.poll(() => findButton(button.getBoundingClientRect())).toBe(button);
  const place = button.getBoundingClientRect();
  editor.clearSelectedElements().setSelectedElements([other]);
  expect(findButton(place)).toBeNull();
});

describe("of names and stickers on a photo, whose boxes overlap", () => {
  /** The upper left corner of what lies on the photo: the texts' boxes are much larger than their words. */
  function openNames() {
    const write = (x: number, words: string) => {
      const text = createText([x + 80, 75, 160, 50], words);
      text.setHtmlAttribute("fontSize", 14);
      return text;
    };
    const elements = {
      photo: createFrame([150, 100, 280, 180], createPicture("a")),
      tom: write(100, "Tom"),
      heart: createSticker([150, 80, 20, 20], "heart"),
      label: createSticker([50, 70, 60, 50], "label"),
      lea: write(40, "Léa"),
    };
    const page = createPage(380, 280, ...Object.values(elements));
    return { driver: new EditorDriver(composeViews([page])), elements };
  }
  type Name = keyof ReturnType<typeof openNames>["elements"];

  it.each<[string, Spot, Name]>([
    ["a name", [110, 58], "tom"],
    ["a sticker", [150, 80], "heart"],
    ["the upper name", [45, 58], "lea"],
    ["a name on its label, beside the words", [70, 85], "lea"],
    ["the upper name, beside all words", [180, 90], "lea"],
    ["the photo", [250, 150], "photo"],
  ])("a click takes %s", (_, spot, expected) => {
    const { driver, elements } = openNames();
    expect(driver.tap(spot).editor.getSelectedElement()).toBe(elements[expected]);
  });

  it.each<[string, Name[], Spot, Name[]]>([
    ["the name on a selected photo", ["photo"], [110, 58], ["tom"]],
    ["a selected photo beside its names", ["photo"], [180, 90], ["photo"]],
    ["the name in the box of a selected one", ["lea"], [110, 58], ["tom"]],
    ["the sticker in the box of a selected name", ["lea"], [150, 80], ["heart"]],
    ["a selected name beside its words", ["lea"], [180, 90], ["lea"]],
    ["a selected name on its label", ["lea"], [70, 85], ["lea"]],
    ["all that is selected", ["photo", "lea"], [110, 58], ["photo", "lea"]],
  ])("a drag moves %s", (_, selected, [x, y], expected) => {
    for (const pointerType of ["mouse", "touch"]) {
      const { driver, elements } = openNames();
      const names = Object.keys(elements) as Name[];
      const getPlaces = () => names.map((name) => elements[name].getY());
      const places = getPlaces();
      driver.editor.setSelectedElements(selected.map((name) => elements[name]));
      driver.drag(
        [
          [x, y],
          [x, y + 30],
        ],
        { pointerType },
      );
      expect(names.filter((_, i) => getPlaces()[i] !== places[i])).toEqual(expected);
    }
  });
});

describe("a gesture", () => {
  it.each<[string, Spot[], PointerEventInit, number[]]>([
    [
      "moves",
      [
        [80, 100],
        [103, 117],
      ],
      FREE,
      [103, 117, 80, 60],
    ],
    [
      "moves by finger, and snaps to the page's middle",
      [
        [80, 100],
        [98, 143],
      ],
      { pointerType: "touch" },
      [100, 140, 80, 60],
    ],
    [
      "moves from its start, not from its last step",
      [
        [80, 100],
        [150, 30],
        [87, 100],
      ],
      FREE,
      [87, 100, 80, 60],
    ],
    [
      "pulls the bottom edge",
      [
        [80, 130],
        [95, 160],
      ],
      FREE,
      [80, 115, 80, 90],
    ],
    [
      "pulls the left edge",
      [
        [40, 100],
        [25, 90],
      ],
      FREE,
      [72.5, 100, 95, 60],
    ],
    [
      "snaps an edge to another element's width",
      [
        [120, 100],
        [154, 100],
      ],
      {},
      [100, 100, 120, 60],
    ],
    [
      "keeps the shape at a corner, by the outward move",
      [
        [120, 130],
        [140, 110],
      ],
      FREE,
      [90, 107.5, 100, 75],
    ],
    [
      "snaps a corner to the first line in reach",
      [
        [120, 130],
        [128, 136],
      ],
      {},
      [86.67, 105, 93.33, 70],
    ],
  ])("%s, as one undo step", (_, spots, init, box) => {
    const { driver, frame } = open();
    const before = driver.getStored();
    driver.drag(spots, init);
    expect(getBox(frame)).toEqual(box);
    const after = driver.getStored();
    expect([driver.repeat("undo"), driver.getStored()]).toEqual([1, before]);
    expect([driver.repeat("redo"), driver.getStored()]).toEqual([1, after]);
  });

  it.each([
    ["freely", 100, 30, FREE, 30],
    ["onto a right angle", 100, 87, {}, 90],
    ["onto the grid when the pointer comes nearer", 40, 30, {}, 33.75],
  ])("turns %s", (_, radius, degrees, init, expected) => {
    const { driver, frame } = open();
    const way = new nuvel.graphics.Vector2(52, 42)
      .toUnit()
      .scale(radius)
      .rotate(nuvel.math.toRadians(degrees));
    driver.drag(
      [
        [132, 142],
        [80 + way.x, 100 + way.y],
      ],
      init,
    );
    expect(nuvel.math.toDegrees(frame.getRotation())).toBeCloseTo(expected, 0);
  });

  it.each<[string, string, number, number[]]>([
    ["moves a text by its words with a finger", "touch", 86, [80, 120, 100, 40]],
    ["moves a text by its words with the mouse", "mouse", 86, [80, 120, 100, 40]],
    ["pulls a text's upper edge by its grip", "mouse", 80, [80, 110, 100, 20]],
  ])("%s", (_, pointerType, y, box) => {
    const text = createText([80, 100, 100, 40], "Hugo");
    const driver = new EditorDriver(composeViews([createPage(190, 280, text)]));
    driver.editor.setSelectedElements([text]);
    driver.drag(
      [
        [80, y],
        [80, y + 20],
      ],
      { ...FREE, pointerType },
    );
    expect(getBox(text)).toEqual(box);
  });

  it("takes an element to the other page, and undo back to its place in the stack", () => {
    const { driver, editor, frame, other, pages } = open();
    driver.drag(
      [
        [80, 100],
        [260, 100],
      ],
      FREE,
    );
    expect([frame.getPage() === pages[1], frame.getX(), driver.page === pages[1]]).toEqual([
      true,
      70,
      true,
    ]);
    expect(editor.getSelectedElement()).toBe(frame);
    driver.run("undo");
    expect([frame.getIndex(), other.getIndex(), frame.getX()]).toEqual([0, 1, 80]);
  });

  it.each([
    [false, 250],
    [true, 750],
  ])("moves the picture in its frame (mirrored: %s)", (isMirrored, left) => {
    const { driver, editor, frame } = open();
    frame.setMirrored(isMirrored);
    driver.press(
      [
        [80, 100],
        [90, 100],
      ],
      {},
      editor.element.querySelector<HTMLElement>(".pan-button")!,
    )();
    expect(frame.getEffectiveCropping().getX()).toBe(left);
    expect(getBox(frame)).toEqual([80, 100, 80, 60]);
  });

  it("announces nothing before its end", () => {
    const { driver, editor } = open();
    let changes = 0;
    editor
      .getComposition()
      ?.onChanged()
      .add(() => changes++);
    const release = driver.press([
      [80, 100],
      [90, 110],
      [100, 120],
    ]);
    expect(changes).toBe(0);
    release();
    expect(changes).toBeGreaterThan(0);
  });

  it("isn't made of a trembling tap", () => {
    expect(
      open()
        .driver.drag([
          [80, 100],
          [82, 101],
        ])
        .repeat("undo"),
    ).toBe(0);
  });

  it.each([
    ["rests", 1, 3],
    ["moves a photo slowly", 0, 12],
  ])("leaves a finger that %s %i menus", async (_, menus, way) => {
    nuvel.config.setValue("nuvel.ui.holdTimeout", 20);
    onTestFinished(() => nuvel.config.setValue("nuvel.ui.holdTimeout", null));
    const { driver, editor } = open();
    let isHeld = false;
    editor.onElementHeld().add(() => {
      isHeld = true;
    });
    const finger = { pointerType: "touch", width: 30, height: 30 };
    const release = driver.press(
      [
        [80, 100],
        [80 + way, 100],
      ],
      finger,
    );
    await expect.poll(() => isHeld).toBe(true);
    expect(document.querySelectorAll(".nuvel-ui-popupmenu")).toHaveLength(menus);
    release();
  });

  it("isn't thrown back by the arrow keys before it", () => {
    const { driver, editor, frame } = open();
    for (let i = 0; i < 3; i++) editor.moveElementsByPixels(1, 0);
    driver.drag(
      [
        [83, 100],
        [83, 120],
      ],
      FREE,
    );
    editor.finalizeReusableCommand();
    expect(getBox(frame)).toEqual([83, 120, 80, 60]);
    expect([driver.repeat("undo"), frame.getX()]).toEqual([2, 80]);
  });

  it.each<[string, boolean, Spot[]]>([
    [
      "a drag swaps",
      true,
      [
        [80, 160],
        [100, 230],
      ],
    ],
    ["a tap leaves", false, [[100, 230]]],
  ])("%s two pictures by the toolbar's drag button", (_, isSwapped, spots) => {
    const { driver, editor, frame, other } = open();
    const [a, b] = [frame.getPicture(), other.getPicture()];
    driver.press(spots, {}, editor.element.querySelector<HTMLElement>(".drag-button")!)();
    expect([frame.getPicture(), other.getPicture()]).toEqual(isSwapped ? [b, a] : [a, b]);
  });
});

describe("the view", () => {
  it("zooms about an anchor and scrolls by a drag of more than 5 pixels", () => {
    const { driver, editor } = open();
    const anchor = new nuvel.Point(300, 50);
    const before = editor.mapFromComposition(anchor);
    editor.setZoom(2, anchor);
    expect(editor.mapFromComposition(anchor)).toEqual(before);
    const scrollX = editor.getScrollX();
    driver.drag([
      [300, 50],
      [302, 50],
    ]);
    expect(editor.getScrollX()).toBe(scrollX);
    driver.drag([
      [300, 50],
      [310, 50],
    ]);
    expect(editor.getScrollX()).toBe(scrollX - 20);
  });
});
