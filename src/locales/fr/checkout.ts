export const checkout = {
  "app.checkout.steps.label": "Étapes de la commande",
  "app.checkout.step.checkout.cart": "Panier",
  "app.checkout.step.checkout.login": "Compte",
  "app.checkout.step.checkout.shipping": "Livraison",
  "app.checkout.step.checkout.payment": "Paiement",
  "app.checkout.step.checkout.address": "Adresse",
  "app.checkout.step.checkout.summary": "Récapitulatif",
  "app.checkout.step.checkout.upload": "Envoi",
  "app.checkout.step.checkout.finish": "Confirmation",
  "app.checkout.step.checkout.checkout": "Commande",
  "app.checkout.back": "Retour",
  "app.checkout.continue": "Continuer",
  "app.checkout.retry": "Réessayer",
  "app.checkout.loading.failed":
    "Le chargement n’a pas abouti. Vérifiez votre connexion, puis réessayez.",

  "app.checkout.shipping.title": "Mode de livraison",
  "app.checkout.shipping.noFee": "Gratuit",
  "app.checkout.shipping.delivery": "Livraison {0} j après l’expédition (jours ouvrés)",
  "app.checkout.shipping.description.STANDARD": "Un colis suivi, à l’adresse de votre choix.",
  "app.checkout.shipping.description.SHOP":
    "Votre commande vous attend dans le magasin de votre choix.",
  "app.checkout.payment.title": "Moyen de paiement",
  "app.checkout.payment.noFee": "Gratuit",
  "app.checkout.payment.description.INVOICE": "Vous réglez à la réception de votre commande.",
  "app.checkout.payment.description.CARD":
    "Vous payez au moment de commander, sur la page de notre banque.",
  "app.checkout.payment.description.TRANSFER": "Vous payez juste après avoir passé commande.",

  "app.checkout.address.title": "Vos coordonnées",
  "app.checkout.address.billing.title": "Adresse de facturation",
  "app.checkout.address.shipping.title": "Adresse de livraison",
  "app.checkout.address.deviatingShipping": "Livrer à une autre adresse",
  "app.checkout.address.shop.title": "Votre magasin",
  "app.checkout.address.shop.txt": "Ville ou code postal",
  "app.checkout.address.shop.count.txt": "Magasins trouvés : {0}",
  "app.checkout.address.shop.none.txt": "– essayez une autre ville ou un code postal voisin.",
  "app.checkout.address.error.unknown":
    "L’adresse n’a pas pu être enregistrée. Veuillez réessayer.",

  "app.checkout.summary.title": "Votre commande",
  "app.checkout.summary.loadingCartPrice": "Calcul du total…",
  "app.checkout.summary.price.failed":
    "Le total n’a pas pu être calculé. Réessayez pour pouvoir commander.",
  "app.checkout.summary.shipping": "Livraison",
  "app.checkout.summary.payment": "Paiement",
  "app.checkout.summary.shippingEqualsBilling": "La facture va à l’adresse de livraison.",
  "app.checkout.summary.editShipping": "Modifier le mode de livraison",
  "app.checkout.summary.editPayment": "Modifier le moyen de paiement",
  "app.checkout.summary.editShippingAddress": "Modifier l’adresse de livraison",
  "app.checkout.summary.editBillingAddress": "Modifier l’adresse de facturation",
  "app.checkout.summary.checkoutOptions": "Options",
  "app.checkout.changedPrices.title": "Des prix ont changé",
  "app.checkout.changedPrices":
    "Les nouveaux prix sont mis en évidence ci-dessous. Vérifiez-les avant de commander.",
  "app.checkout.checkoutOptions.acceptNewsletters": "Recevoir la lettre d’information",
  "app.checkout.checkoutOptions.acceptPromotion": "Recevoir les offres promotionnelles",
  "app.checkout.checkoutOptions.imageEnhancement": "Optimiser automatiquement mes photos",
  "app.checkout.checkoutOptions.intoAlbum": "Garder mes photos dans un album en ligne",
  "app.checkout.checkoutOptions.loading.error":
    "Les options de la commande n’ont pas pu être chargées.",
  "app.checkout.checkoutOptions.setting.error":
    "Les options de la commande n’ont pas pu être enregistrées.",
  // Up to four links, which the style sheet sets apart.
  "app.checkout.acceptLegalContent.label":
    "J’ai lu et j’accepte les conditions de la commande{0}{1}{2}{3}.",
  "app.checkout.acceptTermsOfUse.linkText": "conditions générales de vente",
  "app.checkout.acceptPrivacyPolicy.linkText": "protection des données",
  "app.checkout.acceptCancellationTerms.linkText": "droit de rétractation",
  "app.checkout.acceptDistanceSellingAct.linkText": "vente à distance",
  "app.help.termsOfUse.close": "Fermer",
  "app.checkout.order.button": "Commander et payer {0}",
  "app.checkout.order.hiddenPrice.button": "Commander et payer",

  "app.checkout.order.failed":
    "Votre commande n’a pas pu être passée. Vérifiez votre connexion, puis réessayez.",
  "app.checkout.order.changed":
    "Le total ou l’adresse de votre commande a changé. Vérifiez-les avant de commander.",
  "app.checkout.order.inDoubt":
    "La confirmation de votre commande ne nous est pas parvenue. Réessayez : rien ne sera commandé ni débité deux fois.",
  "app.checkout.order.mayBePaid":
    "Si vous avez déjà payé la commande {0}, attendez quelques minutes : ce paiement peut nous parvenir avec retard.",
  "app.checkout.order.mayBePaid.goOn": "Commander",
  "app.checkout.order.placed": "La commande est enregistrée. Ses articles ont quitté votre panier.",
  "app.checkout.payOrder": "Payer la commande",
  "app.checkout.payOrder.waiting":
    "Réglez votre commande dans la fenêtre de paiement, ou fermez-la pour revenir ici.",
  "app.checkout.payOrder.open":
    "Votre commande n’est pas encore payée. Si votre banque a confirmé le paiement, attendez quelques minutes : il peut nous parvenir avec retard. Sinon, « Retour » mène au récapitulatif, où vous pouvez modifier le moyen de paiement.",
  "app.checkout.payOrder.failed":
    "Nous n’avons pas reçu votre paiement. Si votre banque ne l’a pas confirmé, choisissez « {0} ».",

  "app.checkout.popup.refused":
    "Vos articles sont bien arrivés. La suite se passe dans une nouvelle fenêtre.",
  "app.checkout.popup.open": "Ouvrir la fenêtre",

  "app.checkout.finish.title": "Merci pour votre commande !",
  "app.checkout.finish.thankYouPage.refused":
    "Une dernière page vous attend dans une nouvelle fenêtre.",
  "app.checkout.finish.info": "Nous l’avons bien reçue.",
  "app.checkout.finish.orderId": "Numéro de commande :",
  "app.checkout.finish.orderSummary.title": "Votre commande",
  "app.checkout.finish.logIn": "Se connecter pour voir le détail",
  "app.checkout.finish.emailSent": "Une confirmation vous est envoyée par e-mail.",
  "app.checkout.finish.print": "Imprimer",
  "app.checkout.finish.backToIndex": "Retour à la boutique",
  "app.checkout.finish.loading.failed":
    "Votre commande est passée, mais son détail n’a pas pu être chargé.",
  "app.checkout.finish.deferredPayment.info": "Il ne reste plus qu’à la régler.",
  "app.checkout.finish.deferredPayment.info.bold": "Sa fabrication commence dès le paiement reçu.",
  "app.checkout.finish.deferredPayment.button": "Payer maintenant",
  "app.checkout.finish.deferredPayment.notCompleted":
    "Nous n’avons pas encore reçu votre paiement. Si votre banque l’a confirmé, ne payez pas de nouveau : il peut nous parvenir avec retard. Votre commande est conservée.",
  "app.checkout.paymentSuccessfull.title": "Merci, votre commande est payée !",
  "app.checkout.paymentSuccessfull.info": "Nous lançons sa fabrication.",

  "app.externalCheckout.headerText": "Plus qu’une étape",
  "app.externalCheckout.adviseText":
    "Terminez votre commande dans notre boutique en ligne. Si elle ne s’est pas ouverte, utilisez le bouton ci-dessous.",
  "app.externalCheckout.checkout": "Commander",
  "app.externalCheckout.continueShopping": "Continuer mes achats",
  "app.externalCheckout.takeBack.info":
    "Vos articles précédents sont dans notre boutique en ligne. Si vous ne les y avez pas commandés, vous pouvez les reprendre.",
  "app.externalCheckout.takeBack": "Reprendre mes articles",
  "app.cart.externalCheckout.failed":
    "La commande n’a pas abouti. Choisissez « {0} » pour réessayer.",
};
