export const wizards = {
  "app.workflowSelection.title": "Pour commencer",
  "app.workflowSelection.editor.title": "Je compose chaque page",
  "app.workflowSelection.editor.details":
    "Partez de pages blanches et placez vous-même photos, textes et décors.",
  "app.workflowSelection.editor": "Ouvrir l’éditeur",
  "app.workflowSelection.or": "ou",
  "app.workflowSelection.wizard.title": "Je me laisse guider",
  "app.workflowSelection.numbers.1": "Choisissez vos photos",
  "app.workflowSelection.numbers.2": "Soignez la couverture",
  "app.workflowSelection.numbers.3": "Prenez un thème : le livre est prêt",
  "app.workflowSelection.wizard": "Démarrer l’assistant",

  "app.themeWizard.title": "Choisissez un thème\n{0}",
  "app.themeWizard.noThemes":
    "Aucun thème n’est proposé pour le moment. Vous pouvez composer librement.",

  "app.wizard.steps.label": "Étapes",
  "app.wizard.step.IMAGE_SELECTION": "{0}. Photos",
  "app.wizard.step.COVER_SELECTION": "{0}. Couverture",
  "app.wizard.step.THEME_SELECTION": "{0}. Thème et aperçu",
  "app.wizard.step.THEME_SELECTION.locked": "{0}. Aperçu",
  "app.wizard.back.button": "Retour",
  "app.wizard.continue.button": "Continuer",
  "app.wizard.continue.toCover.button": "Passer à la couverture",
  "app.wizard.continue.toThemes.button": "Passer au thème",
  "app.wizard.finish.button": "Terminer",
  "app.wizard.warning.cartItemChanged":
    "Votre livre n’est pas enregistré. Si vous quittez l’assistant, il sera perdu.",
  "app.wizard.changeStep.remotePicturesDeviceOffline":
    "Certaines de vos photos sont en ligne. Reconnectez-vous pour voir votre livre.",
  "app.wizard.toast.themeFailed":
    "Le thème n’a pas pu être chargé. Vérifiez votre connexion, puis revenez à cette étape.",
  "app.wizard.toast.picturesDropped": "Certaines photos n’ont pas trouvé de place.",
  "app.wizard.missingPictures.morePages":
    "Photos sans place dans le livre : {0}. Choisissez plus de pages pour les y mettre.",
  "app.wizard.missingPictures.fullBook":
    "Photos sans place dans le livre : {0}. Il a déjà toutes ses pages : retirez des photos, ou faites un second livre.",
  "app.wizard.missingPictures.question":
    "Photos sans place dans le livre : {0}. Elles ne seront pas imprimées. Ajouter le livre au panier quand même ?",
  "app.wizard.arrangementFailed":
    "Ce thème n’a pas de mise en page pour vos photos. Choisissez un autre thème.",

  "app.wizard.description.dialog.stepNumber1": "Étape 1",
  "app.wizard.description.dialog.stepNumber2": "Étape 2",
  "app.wizard.description.dialog.stepNumber3": "Étape 3",
  "app.wizard.description.dialog.IMAGE_SELECTION":
    "Choisissez vos photos. Nous les rangeons par date, jour après jour.",
  "app.wizard.description.dialog.COVER_SELECTION":
    "Donnez un titre à votre livre et choisissez la photo de sa couverture.",
  "app.wizard.description.dialog.THEME_SELECTION":
    "Choisissez un thème, puis feuilletez votre livre. Touchez une page pour la retoucher.",

  "app.wizard.addPhotos": "Choisir des photos",
  "app.wizard.addPicturesButton": "Choisir des photos",
  "app.wizard.description.addPhotos":
    "Choisissez en une fois toutes les photos de votre livre. Nous nous occupons de la mise en page.",
  "app.wizard.pictures.label": "Photos du livre",
  "app.wizard.selectedPictures.title": "Vos photos ({0})",
  "app.wizard.picturesAdded": "Photos : {0}",
  "app.wizard.picturesAdded.singular": "Photos : {0}",
  "app.wizard.previewSize.large": "Grandes vignettes",
  "app.wizard.previewSize.medium": "Vignettes moyennes",
  "app.wizard.previewSize.small": "Petites vignettes",
  "app.wizard.sortInfo.button": "Dans quel ordre ?",
  "app.wizard.sortInfo.title": "L’ordre des photos",
  "app.wizard.sortInfo.text":
    "Vos photos sont rangées par date de prise de vue, de la plus ancienne à la plus récente. Celles d’un même moment restent ensemble. Vous pourrez ensuite les déplacer dans l’éditeur.",

  "app.wizard.bookTitle": "Titre du livre",
  "app.wizard.options.titleField.title": "Par exemple : Été en Bretagne",
  "app.editor.description.coverSelection.phone": "Choisissez la photo de couverture",
  "app.wizard.description.noPhotos": "Revenez à la première étape pour choisir vos photos.",

  "app.wizard.selectedTheme.title": "Thèmes",
  "app.wizard.selectTheme": "Changer de thème",
  "app.wizard.noTheme.info": "Aucun thème",
  "app.wizard.themeSelection.cancel": "Fermer",
  "app.wizard.themeSelection.ok": "Voir mon livre",
  "app.editor.description.step5.text": "Choisissez un thème pour découvrir votre livre.",
  "app.wizard.previews.title": "Votre livre",
  "app.wizard.previews.perLine": "{0} par ligne",
  "app.wizard.compositionPagesCount": "{0}\u00a0pages",
  "app.wizard.bookViewList.tap.goToEditor": "Modifier cette page",
  "app.wizard.options.title": "Taille du livre",
  "app.wizard.options.strategy.title": "Comment répartir vos photos ?",
  "app.wizard.options.close": "Annuler",
  "app.wizard.options.apply": "Appliquer",
};
