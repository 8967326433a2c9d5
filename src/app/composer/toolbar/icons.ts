import flipLayoutHorizontal from "lucide-static/icons/arrow-left-right.svg?raw";
import flipLayoutVertical from "lucide-static/icons/arrow-up-down.svg?raw";
import useAsViewBackground from "lucide-static/icons/book-image.svg?raw";
import pagecount from "lucide-static/icons/book-open.svg?raw";
import saveLayout from "lucide-static/icons/bookmark-plus.svg?raw";
import bringElementsToFront from "lucide-static/icons/bring-to-front.svg?raw";
import clearPage from "lucide-static/icons/brush-cleaning.svg?raw";
import selectAll from "lucide-static/icons/check-check.svg?raw";
import previousView from "lucide-static/icons/chevron-left.svg?raw";
import nextView from "lucide-static/icons/chevron-right.svg?raw";
import help from "lucide-static/icons/circle-question-mark.svg?raw";
import paste from "lucide-static/icons/clipboard-paste.svg?raw";
import copy from "lucide-static/icons/copy.svg?raw";
import spreadOutDecoEffect from "lucide-static/icons/copy-check.svg?raw";
import clearBackground from "lucide-static/icons/eraser.svg?raw";
import productPreview from "lucide-static/icons/eye.svg?raw";
import page from "lucide-static/icons/file.svg?raw";
import exportChainedLayout from "lucide-static/icons/file-output.svg?raw";
import insertView from "lucide-static/icons/file-plus.svg?raw";
import deleteView from "lucide-static/icons/file-x.svg?raw";
import projectStorage from "lucide-static/icons/folder.svg?raw";
import loadProject from "lucide-static/icons/folder-open.svg?raw";
import frame from "lucide-static/icons/frame.svg?raw";
import useAsPageBackground from "lucide-static/icons/image.svg?raw";
import unsetBackgroundAction from "lucide-static/icons/image-minus.svg?raw";
import addEmptyPicture from "lucide-static/icons/image-plus.svg?raw";
import useAsProductBackground from "lucide-static/icons/images.svg?raw";
import importLayouts from "lucide-static/icons/import.svg?raw";
import applyBackgroundToAllPages from "lucide-static/icons/layers.svg?raw";
import movePages from "lucide-static/icons/layout-grid.svg?raw";
import layout from "lucide-static/icons/layout-panel-left.svg?raw";
import snapping from "lucide-static/icons/magnet.svg?raw";
import background from "lucide-static/icons/paint-bucket.svg?raw";
import redo from "lucide-static/icons/redo-2.svg?raw";
import toggleOrientation from "lucide-static/icons/rotate-cw-square.svg?raw";
import openCoordsDialog from "lucide-static/icons/ruler.svg?raw";
import saveProject from "lucide-static/icons/save.svg?raw";
import saveProjectAs from "lucide-static/icons/save-pen.svg?raw";
import cut from "lucide-static/icons/scissors.svg?raw";
import sendElementsToBack from "lucide-static/icons/send-to-back.svg?raw";
import changeOptions from "lucide-static/icons/sliders-horizontal.svg?raw";
import removeDecoEffects from "lucide-static/icons/square-dashed.svg?raw";
import cliparts from "lucide-static/icons/sticker.svg?raw";
import deleteElements from "lucide-static/icons/trash.svg?raw";
import addText from "lucide-static/icons/type.svg?raw";
import undo from "lucide-static/icons/undo-2.svg?raw";
import editPicture from "lucide-static/icons/wand-sparkles.svg?raw";
import setupEditablePicturePreview from "lucide-static/icons/zoom-in.svg?raw";

/** The icon of each tool, by the name of its action or the type of its menu. */
const icons: Readonly<Record<string, string>> = {
  undo,
  redo,
  cut,
  copy,
  paste,
  selectAll,
  addText,
  toggleOrientation,
  bringElementsToFront,
  sendElementsToBack,
  openCoordsDialog,
  snapping,
  editPicture,
  deleteElements,
  frame,
  decoeffects: frame,
  spreadOutDecoEffect,
  removeDecoEffects,
  layout,
  layouts: layout,
  addEmptyPicture,
  flipLayoutHorizontal,
  flipLayoutVertical,
  saveLayout,
  exportChainedLayout,
  exportLayouts: exportChainedLayout,
  background,
  backgrounds: background,
  useAsPageBackground,
  pictures: useAsPageBackground,
  useAsViewBackground,
  useAsProductBackground,
  clearBackground,
  applyBackgroundToAllPages,
  unsetBackgroundAction,
  setupEditablePicturePreview,
  productPreview,
  page,
  insertView,
  clearPage,
  deleteView,
  movePages,
  pagecount,
  previousView,
  back: previousView,
  nextView,
  projectStorage,
  loadProject,
  saveProject,
  saveProjectAs,
  changeOptions,
  help,
  importLayouts,
  cliparts,
};

/** Pixels. */
const SIZE = 24;

// Side by side in one image: a browser makes a document of its own for each, which takes a phone about 20 ms.
const drawings = [...new Set(Object.values(icons))];
const parts = drawings.map((icon, i) => icon.replace("<svg", `<svg x="${i * SIZE}"`));
const image = `<svg xmlns="http://www.w3.org/2000/svg" width="${SIZE * drawings.length}" height="${SIZE}">${parts.join("")}</svg>`;

const style = document.createElement("style");
style.textContent = [
  `:root { --tool-icons: url("data:image/svg+xml,${encodeURIComponent(image)}"); }`,
  ...Object.entries(icons).map(([name, icon]) => {
    const tool = `:is(.tool, .editor-tools toolbar-menu > .button).${name}`;
    return `${tool} { --icon-offset: ${-SIZE * drawings.indexOf(icon)}px; }`;
  }),
].join("\n");
document.head.append(style);
