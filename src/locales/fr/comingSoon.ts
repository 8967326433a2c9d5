export const comingSoon = {
  "app.comingSoon.text": "Cette page arrive bientôt.",
  "app.comingSoon.back.text": "Retour à la boutique",
  "app.comingSoon.editor.title": "Votre création",
};
