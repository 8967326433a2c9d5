export const dialogs = {
  "app.confirm.dialog.title": "Attention",
  "app.confirm.dialog.cancel": "Annuler",
  "app.confirm.dialog.ok": "Continuer",
  "app.dialog.close.text": "Fermer",
};
