export { ClipartToolbar, PictureToolbar, TextToolbar } from "./toolbars";
