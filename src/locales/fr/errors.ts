export const errors = {
  "app.errorDialog.title": "Un problème est survenu",
  "app.errorDialog.headline": "L’application a rencontré une erreur inattendue.",
  "app.errorDialog.errorCode": "Code d’erreur : {0}",
  "app.errorDialog.description":
    "Veuillez nous excuser pour ce désagrément. Un rapport d’erreur nous aide à corriger le problème rapidement.",
  "app.errorDialog.allowSend": "Envoyer le rapport d’erreur",
  "app.errorDialog.showDetails": "Voir le contenu du rapport",
  "app.errorDialog.errorDetails": "Contenu du rapport",
  "app.errorDialog.closeDetails": "Fermer",
  "app.errorDialog.quitApp": "Quitter l’application",
  "app.errorDialog.goToStartPage": "Retour à l’accueil",
  "app.errorDialog.dismissError": "Fermer",
};
