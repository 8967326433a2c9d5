export const shop = {
  "app.startpage.title": "Vos plus belles photos, enfin sur papier",
  "app.startpage.intro.text": "Un livre photo prêt en dix minutes.",
  "app.startpage.start.text": "Créer un livre",
  "app.startpage.categories.title": "Que souhaitez-vous créer\u202f?",
  "app.startpage.failed.text": "Nos produits ne répondent pas pour le moment.",
  "app.startpage.retry.text": "Réessayer",
  "app.products.price.from.text": "dès {0}",

  "app.cookie.consent.preferences.text": "Gérer les cookies",
  "app.cookie.consent.title": "Vos cookies, votre choix",
  "app.cookie.consent.description":
    "Les cookies nécessaires gardent votre panier et vos projets. Les autres nous aident à améliorer l’application.",
  "app.cookie.consent.btn.accept.all": "Tout accepter",
  "app.cookie.consent.btn.accept.necessary": "Seulement les nécessaires",
};
