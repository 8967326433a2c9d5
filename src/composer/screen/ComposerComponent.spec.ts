import { Component, NgZone, ViewChild } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { describe, expect, it, onTestFinished, vi } from "vitest";
import { SceneElement } from "@/duvane/scene/SceneElement";
import { Cropping } from "@/picture/Cropping";
import { Color } from "@/zirca/Color";
import { createCanvas, createImageBlob } from "@/zirca/graphics";
import { ExifOrientation } from "@/zirca/math/ExifOrientation";
import { Point } from "@/zirca/math/Point";
import { SizeMonitor } from "@/zirca-ui/SizeMonitor";
import { onDevicePixelRatioChange } from "@/zirca-ui/window";
import { ColorBackground } from "../composition/background/ColorBackground";
import type { PictureElement } from "../composition/PictureElement";
import { addPicture, createSlicedFrame, getStored, useTestFont } from "../testing/designs";
import { createQuarters, getColors } from "../testing/drawings";
import { createPlainBook, EditorDriver } from "../testing/EditorDriver";
import { ComposerComponent } from "./ComposerComponent";
import { ComposerModule } from "./ComposerModule";

@Component({
  imports: [ComposerModule],
  template: `
    <composer #c style="position: fixed; top: 0; left: 0; width: 1000px; height: 600px" [project]="project" [padding]="100" />
    <button id="undo" undoButton [composer]="c"></button>
    <button id="add" addPictureButton [composer]="c"></button>
    <button id="back" sendElementToBackButton [composer]="c"></button>
    <button id="maximize" maximizeElementButton [composer]="c"></button>
    <button id="mirror" mirrorElementButton [composer]="c"></button>
    <button id="flip" mirrorElementButton orientation="vertical" [composer]="c"></button>
    <button id="mirrorPage" mirrorPageButton [composer]="c"></button>
    <button id="rotate" rotatePictureButton [composer]="c"></button>
    <button id="clear" clearPictureButton [composer]="c"></button>
    <button id="cut" cutElementButton [composer]="c"></button>
    <button id="background" clearBackgroundButton [commitOnExecute]="false" [composer]="c"></button>
    <button id="redo" redoButton [composer]="c"></button>
    <button id="front" bringElementToFrontButton [composer]="c"></button>
    <button id="unmaximize" unmaximizeElementButton [composer]="c"></button>
    <button id="reset" resetPictureButton [composer]="c"></button>
    <button id="unframe" clearFrameButton [composer]="c"></button>
    <button id="copy" copyElementButton [composer]="c"></button>
    <button id="paste" pasteElementButton [composer]="c"></button>
    <button id="nextPage" nextPageButton [composer]="c"></button>
    <button id="previousPage" previousPageButton [composer]="c"></button>
    <button id="nextView" nextViewButton [disableOnEmpty]="true" [composer]="c"></button>
    <button id="previousView" previousViewButton [composer]="c"></button>
    <button id="addText" addTextButton [composer]="c"></button>
    <button id="editText" (editTextButton)="requests.push($event)" editTextButton [composer]="c"></button>
    <button id="frame" (setFrameButton)="requests.push($event)" setFrameButton [composer]="c"></button>
    <button id="sticker" (addStickerButton)="requests.push('sticker')" addStickerButton [composer]="c"></button>
    <button id="choose" setPictureButton [composer]="c"></button>
    <p id="text" ifTextElement [composer]="c"></p>
    <p id="maximized" ifMaximizedElement [composer]="c"></p>
    <p id="views" ifMultiView [composer]="c"></p>
    <input id="angle" type="range" cropRotateSlider [composer]="c" />
    <span id="remove" removeElementButton [composer]="c"></span>
    <p id="picture" ifPictureElement [composer]="c"></p>
    <input id="zoom" type="range" cropZoomSlider [composer]="c" />
    <input id="bleed" type="checkbox" bleedCheckbox [composer]="c" />
    <div style="position: fixed; top: 0; left: 0">
      <composer-element-controls id="controls" style="width: 40px" [composer]="c" />
    </div>
    <i id="beside" alignToView horizontalAlign="right" style="position: fixed" [composer]="c"></i>
    <composer-view-models [composer]="c" />
  `,
})
class Screen {
  @ViewChild(ComposerComponent, { static: true }) composer!: ComposerComponent;
  project = createPlainBook();
  readonly requests: unknown[] = [];
}

function open(project = createPlainBook()) {
  const fixture = TestBed.createComponent(Screen);
  fixture.componentInstance.project = project;
  fixture.autoDetectChanges();
  const editor = fixture.componentInstance.composer.getEditor();
  const driver = new EditorDriver(editor).showSpread();
  return { fixture, editor, driver };
}

const get = (id: string) => document.getElementById(id) as HTMLInputElement;

describe("the buttons", () => {
  it.each(["add", "back", "maximize", "mirror", "mirrorPage", "rotate", "clear", "cut", "remove"])(
    "%s makes one undo step",
    (id) => {
      const { driver } = open();
      driver.addPhoto([150, 100, 30, 30]);
      driver.select(driver.addPhoto([70, 50, 60, 40])).step(() => get(id).click());
      expect(get("undo").disabled).toBe(false);
    },
  );

  it.each<[string, (photo: PictureElement) => unknown]>([
    ["front", (photo) => photo.sendToBack()],
    ["unmaximize", (photo) => photo.maximize()],
    ["reset", (photo) => photo.setMirrored(true)],
    ["unframe", (photo) => photo.setFrame(createSlicedFrame())],
    ["paste", () => get("copy").click()],
    ["redo", () => ["clear", "undo"].map((id) => get(id).click())],
  ])("%s waits until it has something to do", (id, prepare) => {
    const { driver, editor } = open();
    driver.addPhoto([150, 100, 30, 30]);
    const photo = driver.addPhoto([70, 50, 60, 40]);
    driver.select(photo);
    expect(get(id).disabled).toBe(true);
    prepare(photo);
    driver.history.commit();
    const before = getStored(editor.getComposition()!);
    get(id).click();
    expect(getStored(editor.getComposition()!)).not.toEqual(before);
    expect(driver.history.isCommitted()).toBe(true);
  });

  it("ask the screen for what suits the selection", async () => {
    await useTestFont();
    const { driver, editor, fixture } = open();
    const photo = driver.addPhoto([70, 50, 60, 40]);
    const pressAll = () => {
      for (const id of ["editText", "frame"]) get(id).click();
      fixture.detectChanges();
      return ["text", "maximized", "views"].filter((id) => !get(id).hidden);
    };
    driver.select(photo.maximize());
    expect(pressAll()).toEqual(["maximized", "views"]);
    get("addText").click();
    expect(pressAll()).toEqual(["text", "views"]);
    get("sticker").click();
    const text = editor.getSelectedElement();
    expect(fixture.componentInstance.requests).toEqual([photo, text, "sticker"]);
  });

  it("put a chosen file into the photo's place, as one step", async () => {
    const { driver } = open();
    const photo = driver.addPhoto([70, 50, 60, 40]).setMirrored(true);
    const before = photo.getPicture();
    const chosen = new DataTransfer();
    chosen.items.add(new File([await createImageBlob(createCanvas(30, 20))], "beach.png"));
    const chooser = vi.spyOn(HTMLInputElement.prototype, "click").mockImplementation(function (
      this: HTMLInputElement,
    ) {
      this.files = chosen.files;
      this.dispatchEvent(new Event("change"));
    });
    onTestFinished(() => chooser.mockRestore());
    driver.start().select(photo);
    get("choose").click();
    await expect.poll(() => photo.getPicture()?.getName()).toBe("beach.png");
    expect(photo.isMirrored()).toBe(false);
    driver.history.undo();
    expect([photo.getPicture(), photo.isMirrored()]).toEqual([before, true]);
  });

  it("leaf back to the first page, and not on to an empty view", () => {
    const { driver, editor } = open();
    expect(get("nextView").disabled).toBe(true);
    editor.setSelectedPage(driver.page);
    get("nextPage").click();
    expect(editor.getSelectedPages()).toEqual([driver.facingPage]);
    for (const _ of editor.getComposition()!.getPages()) get("previousPage").click();
    expect(editor.getViewIndex()).toBe(0);
    expect([get("previousPage").disabled, get("previousView").disabled]).toEqual([true, true]);
  });

  it("follow the selection, and do nothing while disabled", () => {
    const { driver, fixture } = open();
    const photo = driver.addPhoto([70, 50, 60, 40]);
    const getState = () => [get("remove").disabled, get("zoom").disabled, get("picture").hidden];
    expect(getState()).toEqual([true, true, true]);
    driver.tap([50, 40]);
    fixture.detectChanges();
    expect(getState()).toEqual([false, false, false]);
    photo.restrict("remove");
    get("remove").click();
    expect(photo.isEmpty() || !photo.isOnPage()).toBe(false);
  });

  it("clear the spread's background before the page's, and leave the commit to a panel", () => {
    const { driver, editor } = open();
    const owners = [driver.page.getPageGroup(), driver.page];
    for (const owner of owners) owner.setBackground(new ColorBackground(Color.fromString("#f00")));
    driver.start();
    editor.setSelectedPage(driver.page);
    get("background").click();
    expect(owners.map((owner) => owner.getBackground() === null)).toEqual([true, false]);
    // As after a change of the product's format.
    editor.setSelectedPage(null);
    get("background").click();
    expect([get("background").disabled, driver.history.isCommitted()]).toEqual([true, false]);
  });

  it.each([ExifOrientation.NORMAL, ExifOrientation.ROTATE_90])(
    "mirror what shows of a photo of orientation %d",
    async (orientation) => {
      const { driver } = open();
      const photo = addPicture(driver.page, [100, 75, 100, 100], createQuarters(orientation));
      driver.select(photo.setCropping(new Cropping(0.45, 0.45, 0.4, 0.4)));
      const corners = (
        [
          [60, 35],
          [140, 35],
          [60, 115],
          [140, 115],
        ] as const
      ).map((place) => driver.locate(place));
      const read = () =>
        getColors(driver.draw().canvas, ...corners.flatMap(({ x, y }) => [x, y])).split(" ");
      await expect.poll(() => new Set(read()).size).toBe(4);
      const [a, b, c, d] = read();
      get("mirror").click();
      await expect.poll(read).toEqual([b, a, d, c]);
      get("flip").click();
      await expect.poll(read).toEqual([d, c, b, a]);
    },
  );
});

it("makes one step of a slider's drag", () => {
  const { driver, editor } = open();
  const photo = driver.addPhoto([70, 50, 60, 40]);
  const slider = get("zoom");
  driver.select(photo).step(() => {
    slider.dispatchEvent(new window.PointerEvent("pointerdown"));
    for (const value of ["20", "60", "30"])
      Object.assign(slider, { value }).dispatchEvent(new Event("input"));
    expect(editor.isHudHidden()).toBe(true);
    window.dispatchEvent(new window.PointerEvent("pointerup"));
  });
  expect([photo.getCropZoom(), slider.value, editor.isHudHidden()]).toEqual([30, "30", false]);
});

it.each([0, 20])("shows the same part of a photo of zoom %i when it has come round", (zoom) => {
  const { driver } = open();
  const photo = addPicture(driver.page, [70, 50, 60, 30], createQuarters()).setCropZoom(zoom);
  const getWidth = () => Math.round(photo.getEffectiveCroppingInPixels().getWidth());
  const before = getWidth();
  driver.select(photo);
  get("rotate").click();
  expect(getWidth()).toBe(200);
  for (const _ of [2, 3, 4]) get("rotate").click();
  expect(getWidth()).toBe(before);
});

it("turns the crop by degrees", () => {
  const { driver } = open();
  const photo = driver.addPhoto([70, 50, 60, 40]);
  driver.select(photo);
  Object.assign(get("angle"), { value: "30" }).dispatchEvent(new Event("input"));
  expect(photo.getCropRotation()).toBeCloseTo(Math.PI / 6);
});

it("switches the bleed, and shows its pattern", async () => {
  const { editor } = open(createPlainBook({ bleedSize: 3 }));
  await expect.poll(() => get("bleed").style.backgroundImage).toContain("url(");
  get("bleed").click();
  expect(editor.isBleedShown()).toBe(false);
});

it("places controls by the selected element and by the view", () => {
  const { driver } = open();
  driver.select(driver.addPhoto([70, 50, 60, 40]));
  const { x, y, width } = get("controls").getBoundingClientRect();
  expect(new Point(x + width / 2, y - 18)).toEqual(driver.locate([70, 70]));
  expect(get("beside").style.left).toBe("905px");
  driver.select();
  expect(get("controls").offsetParent).toBe(null);
});

it("starts change detection at the end of a photo's move, not at each step", async () => {
  const { driver } = open();
  const photo = driver.addPhoto([70, 50, 60, 40]);
  driver.select(photo).down([50, 40]).move([51, 40]);
  const steps: [x: number, isDetected: boolean][] = [];
  photo.onMove.subscribe(() => steps.push([photo.getX(), NgZone.isInAngularZone()]));
  for (const x of [60, 70, 90]) driver.move([x, 40], { ctrlKey: true });
  expect(steps).toEqual([80, 90, 110].map((x) => [x, false]));
  const turns = vi.fn();
  TestBed.inject(NgZone).onUnstable.subscribe(turns);
  driver.up();
  expect(turns).toHaveBeenCalled();
});

it("starts no change detection for a frame, whoever asks for it", async () => {
  const { driver } = open();
  const photo = driver.addPhoto([70, 50, 60, 40]);
  const { redraw } = SceneElement.prototype;
  const frames: boolean[] = [];
  vi.spyOn(SceneElement.prototype, "redraw").mockImplementation(function (this: SceneElement) {
    frames.push(NgZone.isInAngularZone());
    redraw.call(this);
  });
  TestBed.inject(NgZone).run(() => photo.setX(80));
  await expect.poll(() => frames.length).toBeGreaterThan(0);
  expect(frames).not.toContain(true);
});

it("leaves nothing of twenty editors on the project and on the size monitor", () => {
  const project = createPlainBook();
  const page = project.getComposition().getPage(2);
  const photo = addPicture(page, [70, 50, 60, 40], createQuarters());
  const signals = [
    project.onChange,
    page.onAddElement,
    page.onLayoutMirror,
    photo.onMove,
    onDevicePixelRatioChange,
  ];
  const getIdle = () => signals.map((source) => source.isEmpty());
  const before = getIdle();
  const watched = vi.spyOn(SizeMonitor.getInstance(), "watch");
  const unwatched = vi.spyOn(SizeMonitor.getInstance(), "unwatch");

  for (let count = 0; count < 20; count++) {
    const { fixture, driver } = open(project);
    const { canvas } = driver.select(photo);
    fixture.destroy();
    expect(canvas.width).toBe(1);
  }
  expect(getIdle()).toEqual(before);
  expect(unwatched).toHaveBeenCalledTimes(watched.mock.calls.length);
  expect(project.getTransactionManager()).toBe(null);
});
