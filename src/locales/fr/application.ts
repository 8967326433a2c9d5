export const application = {
  "app.price.free.text": "Gratuit",
};
