/** The pictures that an iPhone or iPad suggests for a book. */
export const curation = {
  "app.curation.back": "Retour",
  "app.curation.cancel": "Annuler",
  "app.curation.pictureCount": "Photos : {0}",

  "app.curation.onboarding.onboarding1": "Nous retrouvons les grands moments de votre photothèque.",
  "app.curation.onboarding.onboarding2": "Choisissez ceux que votre livre racontera.",
  "app.curation.onboarding.onboarding3": "Nous vous proposons leurs plus belles photos.",
  "app.curation.onboarding.onboarding4":
    "Touchez une photo pour la garder ou l’écarter, maintenez-la pour l’agrandir.",
  "app.curation.onboarding.onboarding5": "Ce tri se fait entièrement sur votre appareil.",
  "app.curation.onboarding.feedback_onboarding":
    "Une idée, une remarque ? Le menu\u00a0⋮ permet de nous écrire.",
  "app.curation.onboarding.hide": "Ne plus afficher",
  "app.curation.onboarding.skip": "Passer",
  "app.curation.onboarding.next": "Suivant",
  "app.curation.onboarding.start": "Commencer",

  "app.curation.eventSelection.title": "Vos moments",
  "app.curation.eventSelection.filter": "Afficher aussi les petits moments",
  "app.curation.eventSelection.reload": "Actualiser",
  "app.curation.eventSelection.more": "Plus",
  "app.curation.eventSelection.info": "Détails",
  "app.curation.eventSelection.feedback": "Donner mon avis",
  "app.curation.eventSelection.clear": "Tout désélectionner",
  "app.curation.eventSelection.continue": "Voir les photos proposées",
  "app.curation.eventSelection.allFiltered":
    "Aucun moment n’a assez de photos pour un livre à lui seul.",
  "app.curation.eventSelection.showAll": "Afficher tous les moments",
  "app.curation.eventSelection.empty":
    "Aucun moment trouvé. Autorisez l’accès à vos photos, puis actualisez.",
  "app.curation.eventSelection.batteryWarning.title": "Batterie faible",
  "app.curation.eventSelection.batteryWarning.message":
    "L’analyse des photos consomme beaucoup d’énergie. Branchez votre appareil si vous le pouvez.",
  "app.curation.eventSelection.batteryWarning.button": "J’ai compris",

  "app.curation.pictureSelection.title": "Notre sélection",
  "app.curation.pictureSelection.keep": "Dans le livre",
  "app.curation.pictureSelection.previous": "Photo précédente",
  "app.curation.pictureSelection.next": "Photo suivante",
  "app.curation.pictureSelection.continue": "Créer le livre",
  "app.curation.pictureSelection.failed": "Vos photos n’ont pas pu être analysées.",
  "app.curation.pictureSelection.retry": "Réessayer",
  "app.curation.pictureSelection.loadingText.clustering": "Nous cherchons vos moments…",
  "app.curation.pictureSelection.loadingText.creatingSuggestions":
    "Nous choisissons les plus belles photos…",
  "app.curation.pictureSelection.loadingText.creatingSimplebook": "Nous préparons votre livre…",

  "app.curation.settings.title": "Réglages de l’analyse",
  "app.curation.settings.eventFilters": "Moments",
  "app.curation.settings.minPhotoCountFilter": "Nombre minimal de photos",
  "app.curation.settings.productMinPhotosUpperBound": "Plafond du minimum lié au produit",
  "app.curation.settings.productMinPhotos": "Minimum de photos du produit",
  "app.curation.settings.percentileFilterValue": "Part des moments affichés (de 0 à 1)",
  "app.curation.settings.showAll": "Afficher tous les moments",
  "app.curation.settings.photoFilters": "Photos",
  "app.curation.settings.filterWeight": "Sévérité du tri",
  "app.curation.settings.photoRankingParameters": "Analyses",
  "app.curation.settings.processAesthetics": "Esthétique",
  "app.curation.settings.processContent": "Contenu",
  "app.curation.settings.processContentRanking": "Classement par contenu",
  "app.curation.settings.processFaceEmbeddings": "Visages",
  "app.curation.settings.processRegionsOfInterest": "Zones d’intérêt",
  "app.curation.settings.submit": "Enregistrer",
  "app.curation.settings.resetChanges": "Annuler les modifications",
  "app.curation.settings.resetToDefault": "Rétablir les réglages d’origine",

  "app.curation.feedback.address": "avis@mervale.example",
  "app.curation.feedback.subject": "Mon avis sur la sélection de photos",
  "app.curation.feedback.body": "\n\nSystème : $OS_NAME $OS_VERSION\nApplication : $VRX_VERSION",
};
