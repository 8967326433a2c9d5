export const services = {
  "app.quitApp.confirm": "Voulez-vous vraiment quitter l’application\u202f?",
};
