export const onlineStorage = {
  "qem.storage.activeContent.rootNode.title": "Album en cours",
  "qem.storage.back": "Retour",
  "qem.storage.emptyAccountInfo.title": "Ce compte n’a pas d’album.",
  "qem.storage.emptyAlbumInfo.title": "Aucun sous-album",
  "qem.storage.emptyServiceInfo.title": "Aucun compte connecté",
  "qem.storage.emptyServiceInfo.description":
    "Ouvrez les options pour vous connecter et retrouver vos albums.",
  "qem.storage.functionDialog.button.ok": "Valider",
  "qem.storage.functionDialog.button.cancel": "Annuler",
  "qem.storage.functionOptionsDialog.title": "Options",
  "qem.storage.functionOptionsDialog.button.close": "Fermer",
  "qem.storage.functionResultDialog.state_SUCCESS.title": "C’est fait",
  "qem.storage.functionResultDialog.state_WARNING.title": "Attention",
  "qem.storage.functionResultDialog.state_ERROR.title": "Cela n’a pas fonctionné",
  "qem.storage.loadFailed": "Les albums n’ont pas pu être chargés.",
  "qem.storage.retry": "Réessayer",
  "qem.storage.servicesOverview.title": "Vos services de photos",
};
