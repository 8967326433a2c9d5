/** The folders of the device, and what its container reports. */
export const device = {
  "qem.fileSelector.addFolderButton.title": "Ajouter un dossier",
  "qem.fileSelector.backButton.title": "Revenir au dossier précédent",
  "qem.fileSelector.noSubFolder": "Aucun sous-dossier",
  "qem.fileSelector.removeFolderButton.title": "Retirer ce dossier de la liste",
  "qem.fileSelector.rootFolder.name": "Tous les dossiers",
  "garrow.phone.update.UpdateStatus.CRITICAL":
    "Les données de l’application sont endommagées. Veuillez la réinstaller.",
};
