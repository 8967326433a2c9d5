export const olderDesigns = {
  "qem.composition.pageInsertFailed":
    "Il n’y a plus de place : votre création a atteint son nombre maximal de pages.",
  "qem.composition.problem.emptyPage": "Cette page est vide.",
  "qem.composition.problem.emptyPictures": "Il manque encore au moins une photo sur cette page.",
  "qem.composition.problem.noPictures": "Cette page ne contient aucune photo.",
  "qem.composition.problem.elementError": "Cette photo est introuvable.",
  "qem.composition.problem.textError": "L’aspect de ce texte a changé. Vérifiez-le.",
  "qem.composition.problem.textOverflow": "Ce texte dépasse de son cadre et sera coupé.",
  "qem.composition.problem.quality": "Cette photo risque d’être floue à cette taille.",
  "qem.composition.problem.connectivity": "Cette photo n’est disponible qu’avec une connexion.",

  "qem.arvix.bookWizardStrategy.label": "Taille du livre",
  "qem.arvix.bookWizardStrategy.automatic": "Automatique",
  "qem.arvix.bookWizardStrategy.pictureCount": "Choisir le nombre de photos par page",
  "qem.arvix.bookWizardStrategy.pageCount": "Choisir le nombre de pages",
  "qem.arvix.bookWizardStrategy.page": "{0}\u00a0page",
  "qem.arvix.bookWizardStrategy.pages": "{0}\u00a0pages",
  "qem.arvix.bookWizardStrategy.pictureCount.0": "Peu de photos par page",
  "qem.arvix.bookWizardStrategy.pictureCount.1": "Quelques photos par page",
  "qem.arvix.bookWizardStrategy.pictureCount.2": "Beaucoup de photos par page",
};
