export const services = {
  "app.quitApp.confirm":
    "Si vous quittez l’application, vous perdrez votre panier et les créations non enregistrées.",
};
