export const toolkit = {
  "nuvel.decPoint": ",",
  "nuvel.thousandsSep": "\u202f",

  "nuvel.ui.button.ok": "Valider",
  "nuvel.ui.button.cancel": "Annuler",
  "nuvel.ui.spinner.up": "Augmenter",
  "nuvel.ui.spinner.down": "Diminuer",

  "nuvel.io.moreFiles": "{0} et {1} de plus",
  "nuvel.io.unreadableFiles":
    "Impossible de lire : {0}. Le fichier est abîmé ou doit d’abord être enregistré en JPEG.",
  "nuvel.io.refusedPhotos":
    "Photos non reprises : {0}. Enregistrez-les d’abord en JPEG de {1}\u00a0Mo au plus.",
  "nuvel.io.missingFile":
    "Le fichier {0} est introuvable ou a été modifié. S’il est sur une carte mémoire ou une clé USB, remettez-la en place et réessayez. Sinon, retirez cette photo et choisissez-la de nouveau.",
  "nuvel.io.refusedUpload": "Le fichier {0} n’a pas pu être envoyé. {1}",
  "nuvel.io.thumbnailLoadingWarning":
    "À vérifier avant de commander : {0}. Le fichier est peut-être endommagé.",

  "nuvel.ui.noJava": "Votre navigateur ne prend pas en charge Java.",
  "nuvel.ui.noFlash": "Votre navigateur ne prend pas en charge Flash.",
  "nuvel.ui.noActiveX": "Votre navigateur ne prend pas en charge ActiveX.",
};
