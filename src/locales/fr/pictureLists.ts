export const pictureLists = {
  "qem.media.addToPicureConsumer.addSelected": "Ajouter la sélection ({0})",
  "qem.media.addToPicureConsumer.addAll": "Tout ajouter ({0})",
  "qem.media.actions.remove.selected": "Retirer les photos sélectionnées",
  "qem.media.actions.remove.all": "Retirer toutes les photos",
  "qem.media.actions.remove.used": "Les photos déjà ajoutées restent dans votre création.",
  "qem.media.actions.preview": "Aperçu",
};
