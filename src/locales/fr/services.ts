export const services = {
  "app.quitApp.confirm":
    "Si vous quittez l’application, vous perdrez votre panier et les créations non enregistrées.",
  "app.logout.confirm":
    "Si vous vous déconnectez, vous perdrez les tirages qui ne sont pas dans votre panier.",
};
