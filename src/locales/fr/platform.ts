export const platform = {
  "qem.io.browseButtonLabel": "Choisir des photos",
  "qem.io.browseDirectoryButtonLabel": "Choisir un dossier",

  "qem.cart.upload.notification.title": "Envoi de vos créations",
  "qem.cart.upload.notification.description.initializing": "Préparation de l’envoi…",
  "qem.cart.upload.notification.description.success": "L’envoi est terminé.",
  "qem.cart.upload.notification.description.failed":
    "L’envoi n’a pas abouti. Vérifiez votre connexion à Internet, puis réessayez.",
  // The title names the step and, behind a colon, what is done in it.
  "qem.cart.upload.notification.step.uploadPictures": "Photos",
  "qem.cart.upload.notification.step.uploadTexts": "Textes",
  "qem.cart.upload.notification.step.reservePictures": "Photos en ligne",
  "qem.cart.upload.notification.step.uploadCartItems": "Articles",
  "qem.cart.upload.notification.step.uploadProject": "Projet",
  "qem.cart.upload.notification.action.process": "préparation",
  "qem.cart.upload.notification.action.upload": "envoi",
  "qem.cart.upload.notification.action.download": "téléchargement",
  "qem.cart.upload.notification.action.finalize": "finalisation",

  "qem.progress.time.about.minute": "environ {0}\u00a0min",
  "qem.progress.time.about.minutes": "environ {0}\u00a0min",
  "qem.progress.time.about.hour": "environ {0}\u00a0h",
  "qem.progress.time.about.hours": "environ {0}\u00a0h",
  "qem.progress.time.about.moreThanHours": "plus de {0}\u00a0h",

  "qem.resources.customPackage": "Mes mises en page",
  "qem.resources.customCategory": "Mes mises en page",
  "qem.resources.recentlyUsedPackage": "Choix récents",
  "qem.resources.recentlyUsedCategory": "Choix récents",

  "qem.error.cartItemUploadInvalidProjectState":
    "Un article de votre panier ne correspond plus à ses options. Ouvrez-le pour le vérifier, puis commandez à nouveau.",
  "qem.user.loginFailure.unknownServerError":
    "La connexion à votre compte n’a pas abouti. Réessayez dans quelques instants.",
  "qem-js.user.loginFailedFallback": "L’identifiant ou le mot de passe est incorrect.",
};
