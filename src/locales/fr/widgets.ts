export const widgets = {
  "vrxUi.select.label": "Choix",
  "vrxUi.selectionList.select": "Sélectionner",
  "vrxUi.color.label": "Couleur",
  "vrxUi.color.position": "Couleur {0} sur {1}",
  "vrxUi.color.shades": "Nuances",
  "vrxUi.color.shade": "Nuance {0} sur {1}",
  "vrxUi.editInPlace.label": "Modifier le texte",
};
