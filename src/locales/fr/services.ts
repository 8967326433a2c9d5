export const services = {
  "app.quitApp.confirm": "Si vous continuez, l’application se fermera.",
};
