/** The folders of the device, and what its container reports. */
export const device = {
  "qem.fileSelector.addFolderButton.title": "Ajouter un dossier",
  "qem.fileSelector.backButton.title": "Revenir au dossier précédent",
  "qem.fileSelector.noAccess":
    "Aucune photo trouvée. Autorisez l’accès à vos photos, puis réessayez.",
  "qem.fileSelector.noSubFolder": "Aucun sous-dossier",
  "qem.fileSelector.removeFolderButton.title": "Retirer ce dossier de la liste",
  "qem.fileSelector.retry": "Réessayer",
  "qem.fileSelector.rootFolder.name": "Tous les dossiers",
  "qem.native.unreadablePicture":
    "L’appareil n’a pas pu lire la photo {0}. Si elle n’est que dans votre cloud, ouvrez-la d’abord dans vos photos.",
  "qem.native.unsentPicture":
    "L’appareil n’a pas pu envoyer la photo {0}. Vérifiez votre connexion, puis réessayez. Si la photo n’est que dans votre cloud, ouvrez-la d’abord dans vos photos.",
  "garrow.phone.update.UpdateStatus.CRITICAL":
    "Les données de l’application sont endommagées. Veuillez la réinstaller.",
};
