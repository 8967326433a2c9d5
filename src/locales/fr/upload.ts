export const upload = {
  "app.checkout.upload.title": "Envoi de votre commande",
  "app.checkout.upload.mainTitle": "Étape {0} sur {1} : {2}",
  "app.checkout.upload.step.uploadPictures.title": "vos photos",
  "app.checkout.upload.step.uploadTexts.title": "vos textes",
  "app.checkout.upload.step.reservePictures.title": "vos photos en ligne",
  "app.checkout.upload.step.uploadCartItems.title": "vos articles",
  "app.checkout.upload.step.uploadProject.title": "votre projet",
  "app.checkout.upload.step.finalize.title": "Tout est envoyé",
  "app.checkout.upload.action.upload": "Envoi…",
  "app.checkout.upload.action.process": "Préparation…",
  "app.checkout.upload.action.download": "Téléchargement…",
  "app.checkout.upload.action.finalize": "Finalisation…",
  "app.checkout.upload.details.timeRemaining.title": "Temps restant :",
  "app.checkout.upload.longUploadWarning":
    "L’envoi peut durer un moment. Gardez l’application ouverte jusqu’à la fin.",
  "app.checkout.upload.error.leaving":
    "L’envoi n’est pas terminé. Si vous quittez cette page, il sera interrompu.",
  "app.upload.error": "L’envoi n’a pas abouti. {0}",
  "app.upload.errorLostConnection":
    "La connexion a été interrompue. Réessayez dès qu’elle est rétablie.",

  "app.saveLocalProject.mainTitle": "Étape {0} sur {1} : {2}",
  "app.saveLocalProject.step.downloadRemotePictures.title": "vos photos",
  "app.saveLocalProject.step.downloadText.title": "vos textes",
  "app.saveLocalProject.step.finalizeSaveProject.title": "votre projet",
  "app.saveLocalProject.step.finalize.title": "Tout est enregistré",
  "app.saveLocalProject.details.timeRemaining.title": "Temps restant :",
  "app.saveLocalProject.error": "L’enregistrement n’a pas abouti. {0}",

  "app.editor.uploadProgress.title": "Envoi en cours",
  "app.editor.uploadProgress.cancel": "Annuler l’envoi",
  "app.editor.saveLocalProject.title": "Enregistrement en cours",
  "app.editor.saveLocalProject.cancel": "Annuler l’enregistrement",
  "app.editor.uploadInfo.title": "Ajouter au panier",
  "app.editor.uploadInfo.content.title": "Vos photos vont nous être envoyées",
  "app.editor.uploadInfo.content.main": "Nous en avons besoin pour fabriquer votre création.",
  "app.editor.uploadInfo.content.continue":
    "Dès l’envoi terminé, vous la retrouverez dans votre panier.",
  "app.editor.uploadInfo.upload": "Envoi des photos",
  "app.editor.uploadInfo.basket": "Panier",
  "app.editor.uploadInfo.back": "Retour",
  "app.editor.uploadInfo.proceed": "Envoyer mes photos",
};
