/** What screen readers say of the editors' canvases. */
export const canvas = {
  "app.canvas.undone": "Action annulée",
  "app.canvas.redone": "Action rétablie",
  "app.canvas.photos.added": "Photos ajoutées : {0}",
  "app.canvas.photos.removed": "Photos retirées : {0}",
  "app.canvas.texts.added": "Textes ajoutés : {0}",
  "app.canvas.texts.removed": "Textes retirés : {0}",
  "app.canvas.stickers.added": "Autocollants ajoutés : {0}",
  "app.canvas.stickers.removed": "Autocollants retirés : {0}",
  "app.canvas.selected": "Sélection : {0}",
  "app.canvas.selected.count": "Sélection : {0} éléments",
  "app.canvas.selected.none": "Plus rien n’est sélectionné",
  "app.canvas.photo": "photo {0}",
  "app.canvas.emptyPlace": "emplacement sans photo",
  "app.canvas.text": "texte {0}",
  "app.canvas.sticker": "autocollant",
  "app.canvas.element": "élément",
};
