export const dialogs = {
  "app.confirm.dialog.title": "Attention",
  "app.confirm.dialog.cancel": "Annuler",
  "app.confirm.dialog.ok": "Fermer",
  "app.confirm.dialog.quit": "Quitter",
  "app.dialog.close.text": "Fermer",
};
