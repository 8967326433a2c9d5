export const shared = {
  "app.informationMark.label": "En savoir plus",
  "app.panel.back.label": "Retour",
  "app.usageCountIdenticator.text": "{0} sur {1}",
  "app.user.login.deviceOffline.title": "Pas de connexion",
  "app.user.login.deviceOffline.txt": "Connectez-vous à Internet pour continuer.",
  "app.offlineNotification.message": "Ce contenu demande une connexion à Internet.",
  "app.offlineNotification.onlineDesignContent.message":
    "Les fonds, cadres et autocollants demandent une connexion à Internet.",
  "app.offlineNotification.savedProjectWithOnlineDesignContent.message":
    "Ce projet utilise des éléments en ligne : pour l’ouvrir, il vous faudra une connexion à Internet.",
  "app.products.price.expirationNotice.text": "Ce prix est valable jusqu’au {0}.",
  "app.editor.composer.order.button.price": "{0}",

  "qem.portfolio.ui.optionSelectBox.dialog.title": "Votre choix",
  "qem.portfolio.ui.optionSelectBox.dialog.cancel": "Annuler",
  "qem.portfolio.ui.optionSelectBox.dialog.select": "Choisir",
  "qem.portfolio.upselling.higherPrice": "+\u00a0{0}",
  "qem.portfolio.upselling.lowerPrice": "−\u00a0{0}",
  "qem.portfolio.upselling.currentPrice": "{1}",
  "qem.portfolio.upselling.optionDeleted":
    "L’option « {0} » n’est pas proposée avec votre nouveau choix.",
  "qem.ui.cartItemPrice.reductionInPercent": "−{0} %",
  "qem.ui.optionsDialog.title": "Options du produit",
  "qem.ui.conversionDialog.title": "Changer de produit",
  "qem.ui.conversionDialog.loading": "Recherche des produits possibles…",
  "qem.ui.conversionDialog.product": "Produit",
  "qem.ui.conversionDialog.price": "Prix",
};
