export const projects = {
  "app.clearCart.confirm":
    "Ce produit se commande à part. En l’ajoutant au panier, vous en retirerez les autres articles.",
  "app.clearCart.apply": "Remplacer mon panier",
  "app.loading.save": "Enregistrement du projet…",
  "app.editor.projectDialog.title": "Enregistrer le projet",
  "app.editor.projectDialog.projectName": "Nom du projet",
  "app.editor.projectDialog.saveOnline": "Dans mon compte",
  "app.editor.projectDialog.saveOnline.description":
    "Vos photos sont envoyées. Vous retrouvez le projet sur tous vos appareils.",
  "app.editor.projectDialog.saveLocal": "Sur cet appareil",
  "app.editor.projectDialog.saveLocal.description":
    "Vos photos restent ici. Aucune connexion n’est nécessaire.",
  "app.editor.projectDialog.close": "Fermer",
  "app.editor.projectDialog.save": "Enregistrer",
  "app.editor.projectDialog.confirmOverwrite": "Remplacer la version enregistrée de « {0} » ?",
  "app.editor.projectDialog.overwrite": "Remplacer",
  "app.editor.toast.projectSaved": "Le projet « {0} » est enregistré.",
  "app.editor.toast.projectSave.aborted": "L’enregistrement de « {0} » a été annulé.",
  "app.editor.toast.projectSave.failedFilename":
    "Le projet « {0} » n’a pas été enregistré : le fichier {1} pose problème.",
  "app.editor.toast.projectSave.failedNoFilename":
    "Le projet « {0} » n’a pas été enregistré. Veuillez réessayer.",
  "app.tenzoProjectService.initialProjectTitle": "Mon projet {0}",
  "app.tenzoProjectService.SaveSuccessfulNotification":
    "Le projet « {0} » est enregistré sur cet appareil.",
  "app.tenzoProjectService.error.noAccess": "L’accès à {0} a été refusé.",
  "app.tenzoProjectService.error.notFound": "Le fichier {0} est introuvable.",
  "app.tenzoProjectService.error.folderDeletionFailed":
    "Le dossier du projet n’a pas pu être supprimé.",
  "app.tenzoProjectService.error.fileCorrupt": "Le fichier du projet est endommagé.",
  "app.loadSaveProjectFailedDialog.titleSave": "Échec de l’enregistrement",
  "app.loadSaveProjectFailedDialog.titleLoad": "Échec de l’ouverture",
  "app.loadSaveProjectFailedDialog.titleDelete": "Échec de la suppression",
  "app.loadSaveProjectFailedDialog.saveFailedMessage":
    "Le projet n’a pas été enregistré. Veuillez réessayer.",
  "app.loadSaveProjectFailedDialog.loadFailedMessage":
    "Le projet n’a pas pu être ouvert. Veuillez réessayer.",
  "app.loadSaveProjectFailedDialog.deleteFailedMessage":
    "Le projet n’a pas pu être supprimé. Veuillez réessayer.",
  "app.loadSaveProjectFailedDialog.copyToClipboard": "Copier le détail",
  "app.loadSaveProjectFailedDialog.copiedToClipboard": "Le détail est copié.",
  "app.offlineNotification.savedProjectWithOnlineDesignContent.continue": "J’ai compris",
  "app.project.name.save.success": "Le projet est renommé.",
  "app.project.name.validation.isEmpty.error": "Veuillez donner un nom au projet.",
  "app.project.name.validation.tooLong.error":
    "Le nom du projet ne peut dépasser {0}\u00a0caractères.",
  "app.project.save.confirmReplace":
    "Le projet « {0} » a été enregistré entre-temps avec d’autres modifications. Voulez-vous le remplacer par ce que vous voyez ici ? Pour garder les deux, enregistrez celui-ci sous un autre nom.",
  "app.project.save.elementLoadErrors":
    "Le projet n’a pas été enregistré : certaines photos sont introuvables. Si elles sont sur une carte mémoire ou une clé USB, remettez celle-ci en place et réessayez. Sinon, remplacez-les ou retirez-les.",
  "app.project.load.error": "Le projet n’a pas pu être ouvert.",
  "app.project.load.elementLoadErrors":
    "Certaines photos du projet sont introuvables. Si elles sont sur une carte mémoire ou une clé USB, remettez celle-ci en place et rouvrez le projet. Sinon, remplacez-les avant de commander.",
  "app.project.load.newDays":
    "Ce calendrier s’ouvre avec les jours de l’année en vente actuellement. Si vous y avez noté des anniversaires, vérifiez que chacun est sous le bon jour.",
  "app.project.load.transformations": "Le projet a été adapté à l’offre actuelle : ",
  "app.project.expiredProduct.text":
    "Ce produit quitte notre offre. Commandez-le sans tarder, s’il est encore temps.",
  "app.project.projectRemovalWarning.text": "Ce projet sera supprimé le {0}.",
  "app.project.expiredInfoDialog.title": "Des produits quittent notre offre",
  "app.project.expiredInfoDialog.text":
    "Certains de vos projets utilisent un produit qui va quitter notre offre.",
  "app.project.expiredInfoDialog.later.button": "Plus tard",
  "app.project.expiredInfoDialog.showNow.button": "Voir mes projets",
  "app.project.list.device": "Sur cet appareil",
  "app.project.list.server": "Dans mon compte",
  "app.project.list.empty":
    "Aucun projet pour l’instant. Enregistrez une création pour la retrouver ici.",
  "app.project.list.failed": "Vos projets n’ont pas pu être chargés.",
  "app.project.list.retry": "Réessayer",
  "app.project.list.login.text": "Connectez-vous pour retrouver les projets de votre compte.",
  "app.project.list.login": "Voir mes projets en ligne",
  "app.project.list.unavailable": "Ce projet est inaccessible pour le moment. Veuillez réessayer.",
  "app.project.list.load.comfirmMissingResources":
    "Certains fonds, autocollants ou cadres de ce projet ne sont plus proposés. L’ouvrir sans eux ?",
  "app.project.list.deleteConfirm.title": "Supprimer le projet",
  "app.project.list.deleteConfirm": "Supprimer définitivement « {0} » ?",
  "app.project.list.deleteConfirm.cancel": "Conserver",
  "app.project.list.deleteConfirm.apply": "Supprimer",
  "app.project.list.details.title": "Votre projet",
  "app.project.list.details.date": "Enregistré le {0} {1}",
  "app.project.list.details.onlineProduct": "dans votre compte",
  "app.project.list.details.localProduct": "sur cet appareil",
  "app.project.list.details.expirationDate": "Conservé jusqu’au {0}",
  "app.project.list.details.size": "Taille : {0}",
  "app.project.list.details.unavailable": "Le produit de ce projet n’est plus proposé.",
  "app.project.list.details.cancel": "Fermer",
  "app.project.list.details.load": "Ouvrir",
  "app.project.list.details.edit": "Renommer",
  "app.project.list.details.delete": "Supprimer",
  "app.project.list.details.export": "Exporter",
  "app.project.list.exportDialog.title": "Exporter le projet",
  "app.project.list.exportDialog.text1":
    "Un souci avec ce projet ? Notre service client peut l’examiner.",
  "app.project.list.exportDialog.step1": "1. Exportez le projet.",
  "app.project.list.exportDialog.step2": "2. Choisissez où enregistrer le fichier.",
  "app.project.list.exportDialog.step3": "3. Transmettez-le au service client.",
  "app.project.list.exportDialog.text2": "Pour toute question :",
  "app.project.list.exportDialog.number": "rubrique Aide de l’application",
  "app.project.list.exportDialog.close": "Fermer",
  "app.project.list.exportDialog.export": "Exporter",
  "app.project.list.exportDialog.visit": "Service client",
  "app.project.list.export.success.title": "Projet exporté",
  "app.project.list.export.success": "Le projet a été exporté : {0}",
  "app.project.list.export.error": "Le projet n’a pas pu être exporté.",
  "app.project.list.import.error": "Ce fichier n’a pas pu être importé.",
  "qem.project.unavailableProduct.tooltip": "Ce produit n’est plus proposé",
  "qem.project.expiredProject.tooltip": "Ce projet ou son produit arrive à expiration",
};
