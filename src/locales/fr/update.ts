export const update = {
  "app.disabled.info": "Cette version de l’application ne peut plus être utilisée.",
  "app.update.info": "Une nouvelle version de l’application est disponible.",
  "app.update.marketLink.text": "Mettre à jour l’application",
  "app.update.exit": "Quitter l’application",
  "app.update.quitApp.confirm":
    "Une mise à jour est en cours. Si vous quittez l’application, elle sera interrompue.",

  "app.update.dialog.close": "Fermer",
  "app.update.dialog.incremental.title": "Mise à jour disponible",
  "app.update.dialog.incremental.info":
    "De nouveaux produits, modèles et prix vous attendent. Téléchargez-les avant de commander.",
  "app.update.dialog.incremental.size": "Taille du téléchargement : {0}\u00a0Mo",
  "app.update.dialog.load": "Télécharger",
  "app.update.dialog.cancelUpdate": "Annuler",

  "app.update.dialog.searchUpdate.info": "Recherche de mises à jour…",
  "app.update.dialog.noUpdate.info": "Tout est à jour.",
  "app.update.dialog.success.info": "La mise à jour est terminée.",
  "app.update.dialog.successAppRestartRequired.info":
    "La mise à jour est terminée. L’application va redémarrer.",
  "app.update.dialog.canceled.info": "La mise à jour a été annulée.",
  "app.update.dialog.failed.info":
    "La mise à jour n’a pas abouti. Vérifiez votre connexion à Internet, puis réessayez.",

  "app.update.dialog.cartChanged.title": "Votre panier a changé",
  "app.update.dialog.cartChanged.info": "La mise à jour concerne des articles de votre panier.",
  "app.update.dialog.changedPrices": "Certains prix ont changé.",
  "app.update.dialog.removedItems": "Articles retirés",
  "app.update.dialog.changedCartItems": "Articles modifiés",
  "app.update.cartItemChanged.product_missing": "Ce produit n’est plus proposé.",
  "app.update.cartItemChanged.resources_missing":
    "Des éléments de décoration ne sont plus disponibles et ont été retirés.",

  "app.update.dialog.reminder.title": "Dernière mise à jour : {0}",
  "app.update.dialog.reminder.never.title": "Cet appareil n’a jamais été mis à jour",
  "app.update.dialog.reminder.info":
    "Les produits et les prix ont peut-être changé depuis la dernière mise à jour.",
  "app.update.dialog.reminder.online":
    "Connectez-vous à Internet pour mettre à jour l’application.",
  "app.update.dialog.reminder.toggle": "Me le rappeler",
  "app.update.dialog.search": "Rechercher",

  "app.offlineDialog.title": "Pas de connexion",
  "app.offlineDialog.initialText": "Connectez-vous à Internet pour utiliser l’application.",
  "app.offlineDialog.waitingText": "En attente de la connexion…",
  "app.offlineDialog.text": "Vous pourrez continuer dès que la connexion sera rétablie.",

  "app.update.dialog.initialUpdate.title": "Préparons votre appareil",
  "app.update.dialog.initialUpdate.info":
    "L’application télécharge d’abord les produits et les modèles. Vous pourrez ensuite créer, même hors connexion.",
  "app.update.dialog.initialUpdateError.title": "Le téléchargement n’a pas abouti",
  "app.update.dialog.initialUpdateError.message":
    "Vérifiez votre connexion à Internet, puis réessayez.",
  "app.update.dialog.initialUpdateError.insufficientStorageSpace.message":
    "Il n’y a pas assez de place sur votre appareil. Libérez de l’espace, puis réessayez.",
  "app.update.dialog.wifiOnly": "Télécharger en Wi-Fi uniquement",
  "app.update.dialog.action.performStart": "Télécharger",
  "app.update.dialog.action.performPause": "Mettre en pause",
  "app.update.dialog.action.performResume": "Reprendre",
  "app.update.dialog.action.performRetry": "Réessayer",
  "app.update.dialog.imprint": "Mentions légales",
  "app.update.dialog.exit": "Quitter l’application",
  "app.imprint.title": "Mentions légales",

  "qem.update.progress.TITLE": "Mise à jour",
  "qem.update.progress.DOWNLOAD_PREPARE": "Préparation du téléchargement…",
  "qem.update.progress.DOWNLOAD_PERFORM": "Téléchargement en cours…",
  "qem.update.progress.INSTALLATION_PERFORM": "Installation en cours…",
  "qem.update.progress.INSTALLATION_COMPLETE": "Installation terminée",
};
