/** By the names that a retailer may give the fields of an address. */
const addressFields = {
  salutation: "Civilité",
  firstName: "Prénom",
  lastName: "Nom",
  company: "Société",
  street: "Numéro et rue",
  zip: "Code postal",
  city: "Ville",
  cityPart: "Quartier",
  area: "Département",
  province: "Région",
  country: "Pays",
  billingCountry: "Pays",
  shippingCountry: "Pays de livraison",
  phoneNumber: "Téléphone",
  mobileNumber: "Téléphone portable",
  faxNumber: "Fax",
};

const addressLabels = ["billingAddress", "shippingAddress"].flatMap((address) =>
  Object.entries(addressFields).map(([name, label]): [string, string] => [
    `app.user.register.${address}.${name}.label`,
    label,
  ]),
);

export const user = {
  ...Object.fromEntries(addressLabels),

  "app.error.required": "Veuillez remplir le champ « {0} ».",
  "app.error.invalid": "Veuillez vérifier le champ « {0} ».",
  "app.user.error.serverNotAvalailable":
    "Notre serveur ne répond pas. Vérifiez votre connexion, puis réessayez.",
  "app.user.otherAccount":
    "Un autre compte est maintenant connecté, sans doute dans une autre fenêtre. Déconnectez-le là-bas, puis réessayez.",

  "app.login.dialog.title": "Connectez-vous pour continuer",
  "app.login.dialog.close": "Fermer",
  "app.user.login.register.title": "Vous n’avez pas de mot de passe ?",
  "app.user.login.register.info":
    "Pour commander, quelques coordonnées suffisent, même sans mot de passe. Avec un mot de passe, vous retrouvez vos projets enregistrés sur tous vos appareils.",
  "app.user.login.register.continue": "Continuer",
  "app.user.login.login.title": "Vous avez déjà un mot de passe ?",
  "app.user.login.login.username": "Adresse e-mail",
  "app.user.login.login.emailOrName": "Adresse e-mail ou identifiant",
  "app.user.login.login.password": "Mot de passe",
  "app.user.login.login.continue": "Me connecter",
  "app.user.login.login.lost":
    "La connexion à votre compte n’a pas tenu. Reconnectez-vous, et vérifiez que votre navigateur autorise les cookies.",
  "app.user.login.login.lostPassword": "Mot de passe oublié ?",
  "app.user.login.lostPassword.title": "Mot de passe oublié",
  "app.user.login.lostPassword.label": "Adresse e-mail",
  "app.user.login.lostPassword.close": "Fermer",
  "app.user.login.lostPassword.apply": "Recevoir un lien",
  "app.user.login.lostPassword.sent":
    "Si un compte existe pour {0}, un e-mail vient de lui être envoyé.",
  "app.embedded.registration.success": "Votre compte est créé. Vous pouvez vous connecter.",

  "app.register.dialog.title": "Créer un compte",
  "app.user.register.title": "Nouveau client",
  "app.user.register.billingAddress.title": "Vos coordonnées",
  "app.user.register.newAccount.title": "Votre mot de passe",
  "app.user.register.changePassword.title": "Changer de mot de passe",
  "app.user.register.account.description":
    "Sans mot de passe, vos coordonnées ne servent qu’à une seule commande.",
  "app.user.register.notice.text": "* Champs obligatoires",
  "app.user.register.newsletter.title": "Lettre d’information",
  "app.user.register.newsletter.label": "Je souhaite recevoir des idées et des offres par e-mail.",
  "app.user.register.register.button": "Continuer",
  "app.user.register.saveData.button": "Enregistrer",
  "app.user.register.saved": "Vos coordonnées sont enregistrées.",
  "app.user.register.ownData":
    "Voici les coordonnées de votre compte. Vérifiez-les avant d’enregistrer.",
  "app.user.register.salutations.defaultValue": "Non précisée",
  "app.user.register.email.label": "Adresse e-mail",
  "app.user.register.login.label": "Identifiant",
  "app.user.register.newPassword.label": "Nouveau mot de passe",
  "app.user.register.newPassword.hint": "Au moins 8 caractères",
  "app.user.register.confirmPassword.label": "Confirmation du mot de passe",

  "app.user.myAccount.accountData.title": "Mes coordonnées",
  "app.user.myAccount.error": "Votre compte n’a pas pu être chargé.",
  "app.user.myAccount.editLink": "Modifier mes coordonnées",
  "app.user.myAccount.preferences.title": "Mes préférences",
  "app.user.myAccount.trackingLabel":
    "J’accepte que mon utilisation soit analysée pour améliorer l’application.",
  "app.user.myAccount.tracking.failed":
    "Votre choix n’a pas pu être enregistré. Veuillez réessayer.",
  "app.user.myAccount.infoLink": "En savoir plus sur vos données",
};
