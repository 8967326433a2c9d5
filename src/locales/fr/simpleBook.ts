/** The photo book: its wizard, the tour and the editor. */
export const simpleBook = {
  "app.simpleBook.invitation.title": "Tout commence par vos photos",
  "app.simpleBook.invitation.text":
    "Choisissez-les toutes d’un coup : elles se placent d’elles-mêmes, et vous pourrez tout retoucher.",
  "app.simpleBook.invitation.button": "Choisir mes photos",
  "app.simpleBook.addPictures.button": "Ajouter des photos",
  "app.simpleBook.addToPage.button": "Ajouter une photo à la page",
  "app.simpleBook.addToPage.button.short": "Photo",
  "app.simpleBook.addPictures.disabled.tooltip":
    "Votre livre est plein. Supprimez des pages pour ajouter des photos.",
  "app.advancedBook.addPictures.disabled.tooltip":
    "Toutes les pages sont prises. Ouvrez une page pour y ajouter des photos.",
  "app.simpleBook.confirmLeave": "Votre livre sera perdu si vous quittez cette page.",
  "app.simpleBook.upgrade.toast": "Votre livre a {0}\u00a0pages de plus. Nouveau prix : {1}.",
  "app.simpleBook.downgrade.toast": "Votre livre a {0}\u00a0pages de moins. Nouveau prix : {1}.",
  "app.simpleBook.maxPagesReached.toast":
    "Ce livre a au plus {1}\u00a0pages. Photos restées sans place : {0}.",
  "app.simpleBook.coverRemoved.toast":
    "Cette couverture ne se personnalise pas : son contenu a été retiré.",
  "app.simpleBook.noFreePage.toast":
    "Aucune page n’est libre : faites glisser la photo sur celle de votre choix.",
  "app.simpleBook.picturesListed.toast":
    "Seules les photos placées sur une page sont imprimées : faites-y glisser les nouvelles.",
  "app.simpleBook.layoutChanged.toast": "La mise en page a changé.",
  "app.simpleBook.emptyPagesDialog.message":
    "Emplacements encore sans photo : {0}. Rien n’y sera imprimé.",
  "app.simpleBook.pageCount": "Page {0}",
  "app.simpleBook.overview.button": "Toutes les pages",
  "app.simpleBook.turn.back": "Page précédente",
  "app.simpleBook.turn.forward": "Page suivante",

  "app.tenzo.wizard.title.label": "Titre du livre",
  "app.tenzo.wizard.title.placeholder": "Un été en Bretagne",
  "app.tenzo.wizard.density.label": "Photos par page",
  "app.tenzo.wizard.density.value": "Photos par page : environ {0}",
  "app.tenzo.wizard.view.single": "Voir une double page à la fois",
  "app.tenzo.wizard.view.multi": "Voir plusieurs doubles pages",
  "app.tenzo.wizard.pageCount": "{0}\u00a0pages",
  "app.tenzo.wizard.continue": "Personnaliser le livre",
  "app.tenzo.wizard.failed": "La mise en page a échoué. Vérifiez votre connexion, puis réessayez.",
  "app.tenzo.wizard.sort.label": "Trier les photos",
  "app.tenzo.wizard.sort.date.ascending": "Les plus anciennes d’abord",
  "app.tenzo.wizard.sort.date.descending": "Les plus récentes d’abord",
  "app.tenzo.wizard.sort.alphabet.ascending": "Par nom, de A à Z",
  "app.tenzo.wizard.sort.alphabet.descending": "Par nom, de Z à A",
  "app.tenzo.wizard.pictureManager.coverGroup.label": "Couverture",
  "app.tenzo.wizard.pictureManager.coverGroup.empty":
    "La prochaine photo ajoutée ira en couverture.",
  "app.tenzo.wizard.pictureManager.pagesGroup.label": "Pages",
  "app.tenzo.wizard.pictureManager.pagesGroup.empty":
    "Vos photos apparaîtront ici, dans l’ordre du livre.",
  "app.tenzo.wizard.pictureManager.deleteZone": "Déposer ici pour retirer",

  "app.tenzo.wizard.tutorial.intro.title": "Votre livre en dix minutes",
  "app.tenzo.wizard.tutorial.intro.message":
    "Un titre, vos photos, et la mise en page se fait toute seule.<br>Voici comment.",
  "app.tenzo.wizard.tutorial.startButton": "C’est parti",
  "app.tenzo.wizard.tutorial.next": "Compris",
  "app.tenzo.wizard.tutorial.skip": "Passer la visite",
  "app.tenzo.wizard.tutorial.title":
    "Donnez un titre à votre livre. Il figure sur les couvertures photo, tranche comprise.",
  "app.tenzo.wizard.tutorial.density":
    "Choisissez combien de photos vont sur une page. Le nombre de pages s’adapte.",
  "app.tenzo.wizard.tutorial.pictures":
    "Ajoutez vos photos ici. Pour changer leur ordre, maintenez-en une et faites-la glisser.",
};
