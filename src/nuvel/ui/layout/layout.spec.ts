/*
 * Checks the layout widgets in a real browser, since the expectations are measured pixels,
 * computed styles and focus. Each test puts markup on the stage with show, builds a widget on it
 * and drives it by method, pointer or key. Results that depend on a slide or a scroll event are
 * polled; the others are read at once.
 */
import { afterEach, describe, expect, it } from "vitest";
import { userEvent } from "vitest/browser";
import "../../nuvel.css";
import { clearStage, show, TestPointer } from "../testing/pointer";
import { Accordion } from "./accordion";
import { BorderLayout } from "./border-layout";
import { Canvas } from "./canvas";
import { Carousel } from "./carousel";
import { Splitter } from "./splitter";
import { Tabs } from "./tabs";
import { Tree, type TreeNode } from "./tree";

const size = (width: number, height: number) => `style="width: ${width}px; height: ${height}px"`;

/**
 * The position is relative to the parent's outer edge, so the numbers do not depend on where the
 * stage lies on the page.
 */
function getBounds(element: Element): number[] {
  const origin = element.parentElement!.getBoundingClientRect();
  const { x, y, width, height } = element.getBoundingClientRect();
  return [x - origin.x, y - origin.y, width, height];
}

afterEach(clearStage);

it("a border layout leaves the middle to the center", () => {
  const element = show(`<div ${size(400, 300)}>
    <div class="south" ${size(0, 30)}></div><div class="west" ${size(40, 0)}></div>
    <div class="center" style="padding: 5px"></div><div class="north" ${size(0, 50)}></div></div>`);
  new BorderLayout(element);
  // The results follow the markup order: south, west, center, north. North takes 50 and south 30
  // of the 300, which leaves 220 for the middle row; west takes 40 of the 400, which leaves 360
  // for the center.
  expect([...element.children].map(getBounds)).toEqual([
    [0, 270, 400, 30],
    [0, 50, 40, 220],
    [40, 50, 360, 220],
    [0, 0, 400, 50],
  ]);
});

describe("a splitter", () => {
  const pane = '<div style="width: 100px; min-width: 60px"></div>';
  const getPanes = (splitter: Splitter) =>
    splitter.getPanes().map((p) => getBounds(p.getElement()));

  it("has a divider less than panes and fills the rest with the last", () => {
    const splitter = new Splitter(show(`<div ${size(400, 50)}>${pane}${pane}${pane}</div>`));
    // Dividers are 8 wide, so the panes start at 0, 108 and 216, and the last one stretches from
    // its 100 to the remaining 184.
    expect(getPanes(splitter)).toEqual([
      [0, 0, 100, 50],
      [108, 0, 100, 50],
      [216, 0, 184, 50],
    ]);
    // Two panes are left, which need a single divider.
    splitter.getPanes()[0].destroy();
    splitter.updateLayout();
    expect(splitter.getElement().querySelectorAll(".divider")).toHaveLength(1);
  });

  it("moves its dividers as far as the panes allow", () => {
    const splitter = new Splitter(show(`<div ${size(400, 50)}>${pane}${pane}</div>`));
    const divider = splitter.getElement().querySelector(".divider")!;
    // Dragging the divider 30 to the right widens the first pane from 100 to 130; the second
    // starts 8 further on and keeps 262.
    const pointer = new TestPointer().down(divider, 100, 10).move(130, 10);
    expect(getPanes(splitter)).toEqual([
      [0, 0, 130, 50],
      [138, 0, 262, 50],
    ]);
    // The pointer goes far enough to close the pane, but its min-width holds it at 60.
    pointer.move(0, 10).up(0, 10);
    expect(getPanes(splitter)[0]).toEqual([0, 0, 60, 50]);
    expect(getBounds(divider)).toEqual([60, 0, 8, 50]);
  });

  it("has dividers between its panes for keys and screen readers", async () => {
    const splitter = new Splitter(show(`<div ${size(400, 50)}>${pane}${pane}</div>`));
    const [, divider] = splitter.getElement().children;
    const describeDivider = () => {
      const { ariaValueMin, ariaValueNow, ariaValueMax } = document.activeElement!;
      return [ariaValueMin, ariaValueNow, ariaValueMax].join(" ");
    };
    await userEvent.keyboard("{Tab}");
    // The values are the minimum, current and maximum width of the first pane. The maximum is 400
    // less the divider's 8 and the second pane's minimum of 60.
    expect([document.activeElement, describeDivider()]).toEqual([divider, "60 100 332"]);
    // Only the arrow along the splitter's axis counts: one step of 10 leads from 100 to 110, and
    // the down arrow adds nothing.
    await userEvent.keyboard("{ArrowRight}{ArrowDown}");
    expect([getPanes(splitter)[0]![2], describeDivider()]).toEqual([110, "60 110 332"]);
    // End jumps to the maximum of 332, and one step back gives 322. The second pane then starts at
    // 330 and has 70.
    await userEvent.keyboard("{End}{ArrowLeft}");
    expect(getPanes(splitter)).toEqual([
      [0, 0, 322, 50],
      [330, 0, 70, 50],
    ]);
  });
});

describe("tabs", () => {
  const tab = (name: string, className = "") =>
    `<li class="${className}"><h1>${name}</h1><div>${name}</div></li>`;
  const getTitles = (tabs: Tabs) => tabs.getTabs().map((t) => t.getTitle().getElement());

  it("keep the active one in sight and the rest in the overflow list", () => {
    const names = ["First", "Second", "Third", "Fourth", "Fifth", "Sixth"];
    // The sixth tab is the active one, the least likely to fit into 180 pixels if titles were
    // simply shown from the start.
    const markup = names.map((name, i) => tab(name, i === 5 ? "active" : "")).join("");
    const tabs = new Tabs(show(`<ul ${size(180, 200)}>${markup}</ul>`));
    const visible = () =>
      getTitles(tabs)
        .filter((title) => !title.classList.contains("excess"))
        .map((title) => title.textContent);
    expect(visible()).toContain("Sixth");
    expect(visible().length).toBeLessThan(6);

    const hidden = getTitles(tabs).find((title) => title.classList.contains("excess"))!;
    // An excess title stays in the document and is hidden by style alone, so the test can keep
    // hold of the same element throughout.
    expect(getComputedStyle(hidden).visibility).toBe("hidden");
    new TestPointer().down(tabs.getElement().querySelector(".excess-button")!).up(0, 0);
    expect(getComputedStyle(hidden).visibility).toBe("visible");
    // Choosing a title from the overflow list activates its tab and must also bring that title
    // back among the visible ones.
    new TestPointer().down(hidden).up(0, 0);
    expect(tabs.getActiveTab()?.getTitle().getElement()).toBe(hidden);
    expect(visible()).toContain(hidden.textContent);
    expect(getComputedStyle(tabs.getActiveTab()!.getContent().getElement()).visibility).toBe(
      "visible",
    );
  });

  it("are changed by key", () => {
    const tabs = new Tabs(show(`<ul ${size(320, 200)}>${tab("A")}${tab("B")}</ul>`));
    const title = getTitles(tabs)[1];
    title.focus();
    title.dispatchEvent(new KeyboardEvent("keydown", { key: "Enter", bubbles: true }));
    expect(tabs.getTabs().map((t) => t.isActive())).toEqual([false, true]);
  });
});

it("an accordion shows one section at a time, in the room that the titles leave", async () => {
  const section = "<li><h1>Title</h1><div>Content</div></li>";
  const accordion = new Accordion(show(`<ul ${size(200, 300)}>${section}${section}</ul>`));
  const [first, second] = accordion.getSections();
  // With no section open, the accordion itself carries the class.
  expect(accordion.hasClass("collapsed")).toBe(true);
  first.expand();
  // The class "expanded" arrives only when the slide is over; until then the section is
  // "expanding".
  await expect.poll(() => first.hasClass("expanded")).toBe(true);
  expect(accordion.hasClass("collapsed")).toBe(false);
  const titles = first.getTitle().getOuterHeight() + second.getTitle().getOuterHeight();
  // Zero digits allow a difference of less than half a pixel, as title heights can be fractions.
  expect(first.getContent().getOuterHeight()).toBeCloseTo(300 - titles, 0);
  second.expand();
  await expect.poll(() => second.hasClass("expanded")).toBe(true);
  await expect.poll(() => first.hasClass("collapsed")).toBe(true);
});

it("a tree opens the way to the selected node and asks for the nodes of an empty one", async () => {
  const tree = new Tree(
    show("<ul><li>A<ul><li>B<ul><li>C</li></ul></li></ul></li><li>D</li></ul>"),
  );
  const [a, d] = tree.getNodes();
  const c = a.getNodes()[0].getNodes()[0];
  const empty: TreeNode[] = [];
  tree.on("expandedEmptyNode", (_, node) => empty.push(node as TreeNode));
  d.expand();
  // A node without children reports the attempt, so that a listener can supply some, and stays
  // collapsed.
  expect(empty).toEqual([d]);
  expect([d.hasClass("collapsed"), d.hasClass("empty"), a.hasClass("empty")]).toEqual([
    true,
    true,
    false,
  ]);

  d.select();
  // The selection moves from D to C, which lies two levels deep, so its ancestors have to open
  // before its title can be seen.
  c.select();
  expect([tree.getSelectedNode(), d.isSelected()]).toEqual([c, false]);
  await expect.poll(() => a.hasClass("expanded") && c.getTitle().isVisible()).toBe(true);
});

it("a carousel hides its buttons where there is nothing more", async () => {
  const item = `<li ${size(80, 20)}></li>`;
  // Five items of 80 ask for twice the 200 that are visible.
  const carousel = new Carousel(show(`<div ${size(200, 50)}><ul>${item.repeat(5)}</ul></div>`));
  const isShown = (name: string) =>
    getComputedStyle(carousel.getElement().querySelector(`.${name}`)!).visibility === "visible";
  expect([isShown("backward"), isShown("forward")]).toEqual([false, true]);
  // The browser limits the offset to the end of the list. The buttons follow on the scroll event,
  // which comes later, hence the poll.
  carousel.setScrollX(1000);
  await expect.poll(() => [isShown("backward"), isShown("forward")]).toEqual([true, false]);
});

it("a canvas has a bitmap pixel for every pixel of the device and keeps it while nothing changes", async () => {
  const element = show(`<canvas ${size(120, 80)}></canvas>`) as HTMLCanvasElement;
  const canvas = new Canvas(element);
  // The constructor has already asked for a frame, and the bitmap is fitted just before this first
  // drawing.
  await new Promise((resolve) => canvas.onDraw().addOnce(resolve));
  const ratio = window.devicePixelRatio;
  expect([element.width, element.height]).toEqual([120 * ratio, 80 * ratio]);
  canvas.getContext2D()?.fillRect(0, 0, 1, 1);
  // Setting a canvas's width or height clears it, even to the same value. The filled pixel keeps
  // its alpha of 255 only if correctSize leaves a fitting bitmap alone.
  canvas.correctSize();
  expect(canvas.getContext2D()?.getImageData(0, 0, 1, 1).data[3]).toBe(255);
});
