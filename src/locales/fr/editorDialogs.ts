/** The editors' questions about ordering and saving. */
export const editorDialogs = {
  "app.tenzo.troubleshooter.title": "Un dernier coup d’œil ?",
  "app.tenzo.troubleshooter.failedValidation.BadPictureQuality":
    "Photos trop petites pour une impression nette : {0}. Choisissez-en d’autres, ou imprimez-les en plus petit.",
  "app.tenzo.troubleshooter.failedValidation.EmptyPicture": "Emplacements sans photo : {0}",
  "app.tenzo.troubleshooter.failedValidation.EmptyText": "Zones de texte vides : {0}",
  "app.tenzo.troubleshooter.failedValidation.TextOutsidePage":
    "Textes qui dépassent de la page : {0}",
  "app.tenzo.troubleshooter.failedValidation.EmptyPage": "Pages vides : {0}",
  "app.tenzo.troubleshooter.failedValidation.WithoutPictures": "Pages sans photo : {0}",
  "app.tenzo.troubleshooter.failedValidation.BleedPartiallyCovered":
    "Pages dont la photo ne couvre pas tout le bord : {0}",
  "app.tenzo.troubleshooter.failedValidation.NoPicturesInComposition":
    "Votre création n’a pas encore de photo.",
  "app.tenzo.troubleshooter.recommendation.singlePage":
    "Nous vous conseillons de corriger ce qui est marqué d’un point d’exclamation avant de commander.",
  "app.tenzo.troubleshooter.recommendation.multiplePages":
    "Nous vous conseillons de revoir les pages marquées d’un point d’exclamation avant de commander.",
  "app.tenzo.troubleshooter.button.back": "Corriger",
  "app.tenzo.troubleshooter.button.continue": "Commander quand même",

  "app.printQualityWarningDialog.title": "Qualité d’impression",
  "app.printQualityWarningDialog.message":
    "Votre photo est trop petite pour ce format et risque d’être floue. Choisissez une autre photo, ou un format plus petit.",
  "app.printQualityWarningDialog.multiplePages.message":
    "Certaines pages contiennent des photos trop petites, qui risquent d’être floues.",
  "app.printQualityWarningDialog.infoView.message":
    "Un point d’exclamation marque les photos trop petites pour une impression nette.",
  "app.printQualityWarningDialog.button.back": "Corriger",
  "app.printQualityWarningDialog.button.continue": "Continuer",

  "app.editor.autoSaveDialog.title": "Enregistrer votre projet ?",
  "app.editor.autoSaveDialog.txt":
    "Enregistrez votre projet pour le retrouver, le modifier ou le commander à nouveau.",
  "app.editor.autoSaveDialog.inWizard.txt":
    "Enregistrez votre livre maintenant pour pouvoir le reprendre plus tard.",
  "app.editor.autoSaveDialog.skip": "Ne pas enregistrer",
  "app.editor.autoSaveDialog.save": "Enregistrer",

  "app.editor.forceToSaveDialog.title": "Enregistrez votre projet",
  "app.editor.forceToSaveDialog.saveBeforeCheckout.txt":
    "Ce produit doit être enregistré avant d’être ajouté au panier.",
  "app.editor.forceToSaveDialog.saveBeforeContinue.inWizard.txt":
    "Votre livre doit être enregistré avant de continuer.",
  "app.editor.forceToSaveDialog.currentProjectWarning.txt":
    "La version déjà enregistrée de ce projet sera remplacée.",
  "app.editor.forceToSaveDialog.cancelSave": "Revenir à l’éditeur",
  "app.editor.forceToSaveDialog.cancelSave.inWizard": "Revenir à l’assistant",
  "app.editor.forceToSaveDialog.save": "Enregistrer",

  "app.editor.saveReminderDialog.title": "Pensez à enregistrer",
  "app.editor.saveReminderDialog.txt": "Vos dernières modifications ne sont pas enregistrées.",
  "app.editor.saveReminderDialog.noReminder.label": "Ne plus me le rappeler",
  "app.editor.saveReminderDialog.skip": "Plus tard",
  "app.editor.saveReminderDialog.save": "Enregistrer",

  "app.editor.upselling.title": "Avant de commander",
  "app.editor.upsellingDialog.back": "Retour",
  "app.editor.upsellingDialog.next": "Continuer",
  "app.editor.upsellingDialog.productChanged.info":
    "Nous avons adapté votre création à votre choix. Vous convient-elle ?",
  "app.editor.upsellingDialog.acceptPreview": "Ajouter au panier",
  "app.editor.upsellingDialog.edit": "Modifier",

  "app.wizard.dialog.subTitle": "Votre livre est prêt",
  "app.wizard.dialog.question.text": "Que souhaitez-vous faire maintenant ?",
  "app.wizard.dialog.manual.button": "Le personnaliser dans l’éditeur",
  "app.wizard.dialog.or": "ou",
  "app.wizard.dialog.cart.button": "Ajouter au panier",
  "app.wizard.dialog.close": "Fermer",

  "app.multiPageSimple.emptyPagesDialog.title": "Il reste de la place",
  "app.multiPageSimple.emptyPagesDialog.message":
    "Emplacements encore sans photo : {0}. Ils resteront vides.",
  "app.multiPageSimple.emptyPagesDialog.button.back": "Compléter",
  "app.multiPageSimple.emptyPagesDialog.button.confirm": "Commander quand même",

  "app.bleedPartiallyCoveredDialog.title": "Une bande blanche pourrait apparaître",
  "app.bleedPartiallyCoveredDialog.message":
    "Votre photo ne couvre qu’une partie du bord. Étirez-la jusqu’à l’extérieur de la zone hachurée.",
  "app.bleedPartiallyCoveredDialog.button.back": "Corriger",
  "app.bleedPartiallyCoveredDialog.button.continue": "Commander quand même",

  "app.editor.bleedInfo.description.title": "La zone hachurée",
  "app.editor.bleedInfo.description.txt":
    "Elle est coupée ou repliée à la fabrication. Laissez vos photos la couvrir, mais n’y placez ni visage ni texte.",
  "app.editor.bleedInfo.description.close": "J’ai compris",

  "app.colorCorrectionResetDialog.title": "Remplacer vos réglages ?",
  "app.colorCorrectionResetDialog.message":
    "Ce filtre annule vos réglages de lumière et de couleurs sur cette photo.",
  "app.colorCorrectionResetDialog.button.cancel": "Garder mes réglages",
  "app.colorCorrectionResetDialog.button.apply": "Appliquer le filtre",
};
