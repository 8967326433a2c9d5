export const settings = {
  "app.settings.serverUrl.text": "Adresse du serveur",
  "app.settings.updateUrl.text": "Adresse du service de mise à jour",
  "app.settings.operationMode.text": "Mode de fonctionnement",
  "app.settings.operationMode.online": "En ligne",
  "app.settings.operationMode.offline": "Hors ligne",
  "app.settings.crashReporter.text": "Proposer l’envoi des rapports d’erreur",
  "app.settings.restart.text": "Les changements prennent effet au prochain démarrage.",
};
