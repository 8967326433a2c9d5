/*
 * Supplies what the browsing views share: headings, thumbnails, a hint for services without
 * content, a load error and a watcher for changes. The watcher holds one list of services at a
 * time and turns their two events into a single callback with the kind of change and an item id.
 * Its owner calls follow again after each reload, and with an empty list when it is destroyed.
 */
import { Modality } from "../../records/storage";
import { createComponent } from "../../ui/elements";
import type { Node } from "../node";
import "./storage.css";

/** Follows the changes of the services that were loaded last. */
export class ServiceWatch {
  private services: readonly Node[] = [];

  constructor(private readonly onChange: (modality: Modality, itemId: string) => void) {}

  follow(services: readonly Node[]): void {
    // The old services are released while the field still names them. A service in both lists thus
    // ends up with one registration, not two.
    this.listen("off");
    this.services = services;
    this.listen("on");
  }

  private listen(how: "on" | "off"): void {
    for (const service of this.services) {
      service[how]("serviceDataModified", this.handleData, this);
      service[how]("serviceContentModified", this.handleContent, this);
    }
  }

  private handleData(_: unknown, itemIds: readonly string[]): void {
    // Only the first id is passed on.
    this.onChange(Modality.DATA, itemIds[0]);
  }

  private handleContent(_: unknown, itemId: string): void {
    this.onChange(Modality.CONTENT, itemId);
  }
}

export function createHeading(key: string): nuvel.ui.Component {
  return createComponent("h2", "", nuvel.message(key));
}

/** Tells the user that the options are where a service is connected. */
export function appendEmptyServiceInfo(parent: nuvel.ui.Component): nuvel.ui.Component {
  return parent
    .append(createHeading("qem.storage.emptyServiceInfo.title"))
    .append(createComponent("p", "", nuvel.message("qem.storage.emptyServiceInfo.description")))
    .append(createComponent("span", "arrow"));
}

export function createThumbnail(node: Node, size: number): nuvel.ui.Component {
  const image = createComponent("img", "thumbnail");
  const url = node.getThumbnail(size, size)?.getUrl();
  // Without a URL the last source is undefined or empty, which Object.assign skips, so the image
  // gets no src.
  Object.assign(image.element, { alt: "", width: size, height: size }, url && { src: url });
  return image;
}

export const createLoadError = (cause: unknown) => new nuvel.FatalError("Can't load nodes", cause);
