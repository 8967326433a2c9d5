import { afterEach, beforeAll, describe, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import "../../nuvel.css";
import { Direction } from "../../core/geometry/direction";
import { get } from "../component";
import { Action } from "../form/action";
import { clearStage, show, TestPointer } from "../testing/pointer";
import { Menu, MenuCheckItem, MenuItem, PopupMenu } from "./menu";
import { MenuButton } from "./menu-button";
import { PopupButton } from "./popup-button";

const openMenus: (PopupMenu | MenuButton | PopupButton)[] = [];

// The mouse is where the last test has left it, and would focus an item that opens under it.
beforeAll(async () => {
  const corner = "position: fixed; right: 0; bottom: 0; width: 9px; height: 9px";
  await userEvent.hover(show(`<i style="${corner}"></i>`));
});

afterEach(() => {
  for (const menu of openMenus.splice(0)) {
    menu.destroy();
  }
  clearStage();
});

function createMenu(): PopupMenu {
  const menu = new PopupMenu(
    show(
      "<ul><li>Cut</li><li data-disabled>Copy</li><li>Move<ul><li>Up</li><li>Down</li></ul></li></ul>",
    ),
  );
  openMenus.push(menu);
  return menu;
}

const getItems = (menu: Menu) => menu.getChildren() as MenuItem[];
const getText = (menu: Menu | null) => menu?.getFocusedItem()?.element.textContent ?? null;

describe("a menu", () => {
  it("is made of the list's entries and opened where it is told, inside the window", () => {
    const menu = createMenu();
    const [cut, copy, move] = getItems(menu);
    expect([cut!.isEnabled(), copy!.isEnabled(), move!.getSubMenu()?.getChildren().length]).toEqual(
      [true, false, 2],
    );
    menu.open(20, 30);
    expect(menu.getPopup().getPosition().toObject()).toMatchObject({ x: 20, y: 30 });
    menu.open(5000, 5000);
    const { right, bottom } = menu.element.getBoundingClientRect();
    expect([right <= window.innerWidth, bottom <= window.innerHeight]).toEqual([true, true]);
  });

  it("runs the chosen item's action, tells of it and closes", () => {
    const menu = createMenu();
    const action = new Action("Undo");
    const log: string[] = [];
    action.onExecute().add(() => log.push("action"));
    const item = new MenuItem().setAction(action);
    menu.append(item).on("trigger", () => log.push("menu"));
    menu.onClose().add(() => log.push("close"));
    menu.open(0, 0);
    expect(item.element.textContent).toBe("Undo");
    getItems(menu)[1]!.element.click();
    expect(menu.getPopup().isOpen()).toBe(true);
    item.element.click();
    expect([log, menu.getPopup().isOpen()]).toEqual([["action", "close", "menu"], false]);
  });

  it("isn't chosen from by the finger that has opened it by holding", () => {
    const menu = createMenu();
    const chosen = vi.fn();
    menu.on("trigger", chosen).open(0, 0);
    const { element } = getItems(menu)[0]!;
    const lift = () => element.dispatchEvent(new MouseEvent("click", { bubbles: true, detail: 1 }));
    lift();
    expect([chosen.mock.calls.length, menu.getPopup().isOpen()]).toEqual([0, true]);
    new TestPointer({ pointerType: "touch" }).down(element);
    lift();
    expect(chosen).toHaveBeenCalledOnce();
  });

  it("is used with the keyboard, sub-menus too", async () => {
    const menu = createMenu();
    menu.open(0, 0);
    const subMenu = getItems(menu)[2]!.getSubMenu()!;
    const chosen = vi.fn();
    getItems(subMenu)[1]!.on("trigger", chosen);
    await userEvent.keyboard("{ArrowDown}");
    expect(getText(menu)).toBe("Cut");
    await userEvent.keyboard("{ArrowDown}{ArrowRight}");
    expect([getText(menu)?.slice(0, 4), subMenu.getPopup().isOpen()]).toEqual(["Move", true]);
    await userEvent.keyboard("{ArrowLeft}");
    expect([subMenu.getPopup().isOpen(), menu.getPopup().isOpen()]).toEqual([false, true]);
    await userEvent.keyboard("{Enter}{ArrowUp}{Enter}");
    expect(chosen).toHaveBeenCalledOnce();
    expect([subMenu.getPopup().isOpen(), menu.getPopup().isOpen()]).toEqual([false, false]);
  });

  it("opens a sub-menu when its item stays focused, and closes it with the focus", async () => {
    const menu = createMenu();
    menu.open(0, 0);
    const [cut, copy, move] = getItems(menu);
    const popup = move!.getSubMenu()!.getPopup();
    vi.useFakeTimers();
    try {
      move!.setFocused(true);
      vi.advanceTimersByTime(400);
      cut!.setFocused(true);
      vi.advanceTimersByTime(1000);
      expect(popup.isOpen()).toBe(false);
      move!.setFocused(true);
      copy!.setFocused(true);
      vi.advanceTimersByTime(500);
      expect([popup.isOpen(), copy!.isFocused()]).toEqual([true, false]);
    } finally {
      vi.useRealTimers();
    }
    popup.element.dispatchEvent(new PointerEvent("pointerdown", { bubbles: true }));
    expect(move!.isFocused()).toBe(true);
    document.body.dispatchEvent(new PointerEvent("pointerdown", { bubbles: true }));
    expect([move!.isFocused(), popup.isOpen()]).toEqual([false, false]);
  });

  it("shows in a check item what its action switches", () => {
    const action = new Action("Snap").setDown(true);
    const item = new MenuCheckItem().setAction(action) as MenuCheckItem;
    expect(item.isChecked()).toBe(true);
    action.setDown(false);
    expect(item.isChecked()).toBe(false);
  });
});

describe("a button with a popup", () => {
  const { NORTH, SOUTH, EAST, WEST, CENTER } = Direction;

  it.each([
    ["left: 10px; top: 10px", SOUTH | EAST],
    ["right: 10px; top: 10px", SOUTH | WEST],
    ["left: 10px; bottom: 10px", NORTH | EAST],
    ["right: 10px; bottom: 10px", NORTH | WEST],
  ])("at %s opens it towards the larger part of the window", (place, expected) => {
    const button = new MenuButton(show(`<button style="position: fixed; ${place}">Pages</button>`));
    openMenus.push(button);
    expect(button.getEffectiveMenuDirection()).toBe(expected);
    button.setMenuDirection(CENTER);
    expect(button.getEffectiveMenuDirection()).toBe(CENTER);
  });

  it.each([
    [SOUTH | EAST, 0, 20],
    [NORTH | WEST, 100 - 60, -30],
    [WEST, -60, (20 - 30) / 2],
    [EAST, 100, (20 - 30) / 2],
    [SOUTH, (100 - 60) / 2, 20],
    [CENTER, (100 - 60) / 2, (20 - 30) / 2],
  ])("places it in direction %i", (direction, x, y) => {
    const button = new PopupButton(
      show('<i style="position: fixed; left: 100px; top: 100px; width: 100px; height: 20px"></i>'),
    );
    openMenus.push(button);
    button.setText("").element.style.cssText += "min-width: 0; min-height: 0; padding: 0";
    button.getPopup().element.style.cssText += "width: 60px; height: 30px";
    button.setPopupDirection(direction).element.click();
    const { left, top } = button.getPopup().element.getBoundingClientRect();
    expect([left - 100, top - 100]).toEqual([x, y]);
  });

  it("finds the menu in its markup and focuses the first item for those who use the keyboard", async () => {
    const button = get(show("<button>Pages<ul><li>24</li></ul></button>"), MenuButton)!;
    openMenus.push(button);
    button.focus();
    await userEvent.keyboard("{Enter}");
    expect([button.element.textContent, getText(button.getMenu())]).toEqual(["Pages", "24"]);
    await userEvent.keyboard("{Escape}");
    expect(document.activeElement).toBe(button.element);
  });
});
