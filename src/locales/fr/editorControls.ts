/** The badges and buttons around the newer editors' canvas. */
export const editorControls = {
  "app.printQualityIndicator.bad": "Photo trop petite",
  "app.printQualityIndicator.popOver.bad":
    "Cette photo risque d’être floue : à cette taille, il lui faudrait au moins {0}\u00a0pixels. Choisissez-en une autre, ou imprimez-la en plus petit.",
  "app.printQualityIndicator.popOver.badZoomed":
    "Ainsi agrandie, la photo risque d’être floue à l’impression. Réduisez le zoom ou choisissez-en une autre.",
  "app.printQualityIndicator.popOver.multiplePictures.bad":
    "Plusieurs photos risquent d’être floues à l’impression. Choisissez des photos d’au moins {0}\u00a0pixels.",
  "app.printQualityIndicator.popOver.multiplePages.bad":
    "Les photos marquées d’un point d’exclamation risquent d’être floues à l’impression. Réduisez-les ou remplacez-les.",
  "app.tenzo.orderWarningIndicator.label": "À vérifier",
  "app.tenzo.page.warningIndicator.tooltip": "Cette page est à vérifier",
  "app.badQualityIndicator.tooltip": "Une photo de cette page est trop petite",
  "app.simpleBook.pageInfo.backCoverPage": "Dos",
  "app.simpleBook.pageInfo.frontCoverPage": "Couverture",

  "app.editor.composer.order.button": "Ajouter au panier",
  "app.editor.composer.order.update.button": "Mettre à jour le panier",
  "app.editor.composer.order.popOver.withoutPictures":
    "Ajoutez au moins une photo avant de commander.",

  "app.tenzo.addElementsButton.label": "Ajouter",
  "app.tenzo.addElementsButton.tutorialTooltip": "Ajoutez ici des photos et des textes.",
  "app.pictureOperations.addPicture": "Ajouter une photo",
  "app.pictureOperations.addPictures": "Ajouter des photos",
  "app.textEditor.addTextElement": "Ajouter un texte",
  "app.tenzo.stickers.add": "Ajouter un autocollant",
  "app.tenzo.addPages.button": "Ajouter des pages",
  "app.project.name.change.hint": "Renommer « {0} »",

  "app.zoduRazer.confirmLeave": "Si vous quittez cette page, votre création sera perdue.",
  "app.zoduRazer.choosePicture": "Choisir une photo",
  "app.zoduRazer.choosePicture.short": "Photo",

  "app.multiPageSimple.confirmLeave": "Si vous quittez cette page, vos cartes seront perdues.",
  "app.multiPageSimple.start.title": "Choisissez vos photos",
  "app.multiPageSimple.start.text": "Chaque photo devient une carte, que vous pourrez retoucher.",
  "app.multiPageSimple.overview.button": "Toutes les cartes",
  "app.multiPageSimple.overview.count": "Cartes remplies : {0} sur {1}",
  "app.multiPageSimple.overview.selectionCount": "Sélection : {0}",
  "app.multiPageSimple.overview.selectAll": "Tout sélectionner",
  "app.multiPageSimple.overview.deleteAction": "Supprimer",
  "app.multiPageSimple.overview.deleteAction.toast": "Cartes supprimées :\u00a0{0}",
  "app.multiPageSimple.overview.layoutAction.toast": "La mise en page a été changée.",
  "app.multiPageSimple.item": "Carte {0} sur {1}",
  "app.multiPageSimple.previous": "Carte précédente",
  "app.multiPageSimple.next": "Carte suivante",
  "app.multiPageSimple.upgrade.toast": "Votre lot passe à {0}\u00a0cartes.",
  "app.multiPageSimple.limitReached.toast":
    "Un lot compte au plus {1}\u00a0cartes. Photos non ajoutées : {0}.",
};
