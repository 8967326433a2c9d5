import { PictureList } from "../../media";

/** The pictures from which the user chooses those of a book's cover. */
export class BookCoverPictureList extends PictureList {
  static {
    nuvel.register(this, "qem.arvix.BookCoverPictureList");
  }
}
