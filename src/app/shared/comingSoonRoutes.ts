import type { Routes } from "@angular/router";
import { ComingSoon } from "./ComingSoon";

/** Every address of a feature whose screens are still to come. */
export const comingSoonRoutes = (title: string): Routes => [
  { path: "**", component: ComingSoon, data: { title } },
];
