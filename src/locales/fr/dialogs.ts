export const dialogs = {
  "app.confirm.dialog.title": "Attention",
  "app.confirm.dialog.cancel": "Annuler",
  "app.confirm.dialog.ok": "Fermer",
  "app.confirm.dialog.quit": "Quitter",
  "app.dialog.close.text": "Fermer",
  "app.dialog.unfinished.title": "Fermer sans terminer ?",
  "app.dialog.unfinished.message": "Ce que vous avez commencé ici sera perdu.",
  "app.dialog.unfinished.stay": "Reprendre",
  "app.dialog.unfinished.close": "Abandonner",
};
