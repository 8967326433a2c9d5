import { Dimension, type DimensionRecord, Rectangle } from "@/nuvel/core/geometry";
import { type ListenerList, listOf } from "@/nuvel/core/listener-list";
import { Picture } from "@/nuvel/io/files";
import {
  type Composition,
  type Page,
  type PictureElement,
  provideCompositionModel,
  type TextElement,
  type TextImage,
} from "../composition/model";
import { Cropping, type CroppingRecord } from "../io/cropping";
import { HybridPicture } from "../io/hybrid";
import { ServerTextImage } from "../io/upload";

interface ElementRecord {
  readonly picture: object | null;
  /** Millimetres. */
  readonly area: DimensionRecord;
  readonly cropping: CroppingRecord | null;
}

interface PageRecord {
  readonly size: DimensionRecord;
  readonly elements: readonly ElementRecord[];
}

/** A picture that fills its area on a page. */
export class TestPicture implements PictureElement {
  page: TestPage | null = null;

  constructor(
    private picture: Picture | null,
    private readonly area: Dimension,
    private readonly cropping: Cropping | null = null,
  ) {}

  static fromObject({ picture, area, cropping }: ElementRecord): TestPicture {
    return new TestPicture(
      picture && HybridPicture.wrap(Picture.fromObject(picture)),
      Dimension.fromObject(area),
      cropping && Cropping.fromObject(cropping),
    );
  }

  toObject(): ElementRecord {
    return {
      picture: this.picture?.toObject() ?? null,
      area: this.area.toObject(),
      cropping: this.cropping?.toObject() ?? null,
    };
  }

  clone(): TestPicture {
    return new TestPicture(this.picture, this.area, this.cropping);
  }

  getPicture = () => this.picture;
  getPictureArea = () => new Rectangle(0, 0, this.area.getWidth(), this.area.getHeight());
  getCropping = () => this.cropping;
  getPage = () => this.page;

  setPicture(picture: Picture | null): void {
    this.picture = picture;
  }
}

/** A text that the device draws, as far as its upload is concerned. */
export class TestText implements TextElement {
  image: TextImage & { readonly id?: string };
  uploads = 0;
  failure: Error | null = null;

  constructor() {
    this.image = this.draw();
  }

  private draw(): TextImage {
    return {
      isLocal: () => true,
      upload: async () => {
        if (this.failure) throw this.failure;
        return new ServerTextImage(`server_${++this.uploads}`);
      },
    };
  }

  isEmpty = () => false;
  getTextImage = () => this.image;

  replaceImage(image: TextImage): void {
    this.image = image;
  }

  resetUpload(): void {
    this.image = this.draw();
  }
}

export class TestPage implements Page {
  constructor(
    private readonly size: Dimension,
    private elements: readonly TestPicture[],
    readonly texts: readonly TestText[] = [],
  ) {
    for (const element of elements) element.page = this;
  }

  static fromObject({ size, elements }: PageRecord): TestPage {
    return new TestPage(Dimension.fromObject(size), elements.map(TestPicture.fromObject));
  }

  toObject(): PageRecord {
    return {
      size: this.size.toObject(),
      elements: this.elements.map((element) => element.toObject()),
    };
  }

  clone(): TestPage {
    const elements = this.elements.map((element) => element.clone());
    return new TestPage(this.size, elements, this.texts);
  }

  getSize = () => this.size;
  getLayers = () => [this.elements];
  getElements = () => this.elements;
  getTextElements = () => this.texts;
  getBackground = () => null;
  setBackground = () => undefined;

  setLayerElements([elements]: readonly (readonly TestPicture[])[]): void {
    this.elements = elements ?? [];
  }
}

/** A design with the least that carts and projects ask of one. Each page is a view of its own. */
export class TestDesign implements Composition {
  constructor(private readonly pages: readonly TestPage[]) {}

  static fromObject({ pages }: { readonly pages: readonly PageRecord[] }): TestDesign {
    return new TestDesign(pages.map(TestPage.fromObject));
  }

  /** One page with each picture in the given size. */
  static of(pictures: readonly Picture[], area = new Dimension(100, 100)): TestDesign {
    const elements = pictures.map((picture) => new TestPicture(picture, area));
    return new TestDesign([new TestPage(area, elements)]);
  }

  toObject() {
    return { pages: this.pages.map((page) => page.toObject()) };
  }

  clone = () => new TestDesign(this.pages.map((page) => page.clone()));
  countViews = () => this.pages.length;
  getView = (index: number) => this.pages[index]!;
  getPages = () => this.pages;
  getPictureElements = () => this.pages.flatMap((page) => page.getElements());
  getTextElements = () => this.pages.flatMap((page) => page.getTextElements());
  getPictures = () => this.getPictureElements().flatMap((element) => element.getPicture() ?? []);
  fillPages = () => this;
  updateUnloadablePictureElements = () => false;
  areResourcesMissing = async () => false;
  removeMissingResources = async () => this;

  onChanged(): ListenerList<unknown> {
    return listOf(this, "onChanged");
  }

  replacePicture(oldPicture: Picture, newPicture: Picture): void {
    for (const element of this.getPictureElements()) {
      if (element.getPicture() === oldPicture) element.setPicture(newPicture);
    }
  }

  replacePictureId(oldId: string, newPicture: Picture): void {
    for (const element of this.getPictureElements()) {
      if (element.getPicture()?.getId() === oldId) element.setPicture(newPicture);
    }
  }
}

/** All products have designs of one empty page. */
export function useDesigns(): void {
  const size = new Dimension(100, 100);
  const definition = {
    createComposition: () => new TestDesign([new TestPage(size, [])]),
  };
  provideCompositionModel({
    Composition: TestDesign as never,
    Page: {
      fromObjects: (records) => (records as readonly PageRecord[]).map(TestPage.fromObject),
    },
    compositionService: {
      loadProductDefinition: async () => definition,
      getProductDefinition: () => definition,
      clearCompositionTemplateCache: () => undefined,
    },
    createTextImage: (_element, _createdOnClient, id) => ({ id, isLocal: () => false }),
    renderView: async (_view, _size, type) => `data:${type};base64,aGVsbG8=`,
  });
}
