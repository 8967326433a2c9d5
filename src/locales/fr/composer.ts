export const composer = {
  "composer.viewModels.edit": "Modifier",
  "composer.viewModels.edit.tooltip": "Modifier votre création",
  "composer.viewModels.collapsed": "Face",
  "composer.viewModels.collapsed.tooltip": "Afficher la face seule",
  "composer.viewModels.expanded": "Bords",
  "composer.viewModels.expanded.tooltip": "Afficher la face et les bords",
  "composer.viewModels.preview": "Aperçu",
  "composer.viewModels.preview.tooltip": "Afficher l’aperçu",
  "composer.viewModels.preview3D": "Aperçu 3D",
  "composer.viewModels.preview3D.tooltip": "Afficher l’aperçu en 3D",
};
