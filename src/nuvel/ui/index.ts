export { Component, get, IllegalDataArgumentError } from "./component";
export { createDOMListenerList } from "./dom-listener-list";
export { FileDragContext } from "./drag/file-drag-context";
export { NuvelDragContext } from "./drag/nuvel-drag-context";
export { TransferMode } from "./drag/transfer-mode";
export { registerElementClass } from "./element-classes";
export { ActiveX, Applet, EmbeddedObject as Object, Flash } from "./embedded";
export * as events from "./events";
export { Action, type ActionProvider } from "./form/action";
export { Button } from "./form/button";
export { ComboBox } from "./form/combo-box";
export { FileSelector } from "./form/file-selector";
export { FormComponent } from "./form/form-component";
export { HiddenField } from "./form/hidden-field";
export { UiImage as Image } from "./form/image";
export { Label } from "./form/label";
export { ProgressBar } from "./form/progress-bar";
export { RadioButton } from "./form/radio-button";
export { SelectBox, SelectOption, SelectOptionGroup } from "./form/select-box";
export { Slider } from "./form/slider";
export { Spinner } from "./form/spinner";
export { TextField } from "./form/text-field";
export { ToggleButton } from "./form/toggle-button";
export * as gestures from "./gestures";
export { Accordion, AccordionSection } from "./layout/accordion";
export { BorderLayout } from "./layout/border-layout";
export { Canvas } from "./layout/canvas";
export { Carousel } from "./layout/carousel";
export { Splitter } from "./layout/splitter";
export { Tab, Tabs } from "./layout/tabs";
export { Tree, TreeNode } from "./layout/tree";
export { List } from "./list/list";
export { ListItem } from "./list/list-item";
export { RubberBand } from "./list/rubber-band";
export { SelectionMode } from "./list/selection-mode";
export {
  UiDocument as Document,
  UiWindow as Window,
  uiDocument as document,
  uiWindow as window,
} from "./page";
export { ContextBox } from "./popup/context-box";
export { Dialog } from "./popup/dialog";
export {
  holdsWork,
  type Layer,
  type LayerAnswer,
  type LayerEnd,
  layers,
} from "./popup/layers";
export { Menu, MenuCheckItem, MenuItem, PopupMenu } from "./popup/menu";
export { MenuButton } from "./popup/menu-button";
export { Popup } from "./popup/popup";
export { PopupButton } from "./popup/popup-button";
export { findFields, findTabStops, tabStaysIn } from "./popup/tab-stops";
export { Toast, ToastQueue, toast, toastQueue } from "./popup/toast";
export { Tooltip } from "./popup/tooltip";
export { SizeMonitor, sizeMonitor } from "./size-monitor";
