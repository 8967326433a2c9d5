/*
 * Lays out the widgets on one page with fixed French texts and fixed data, so that it looks the
 * same each time it is rendered. Many appear both enabled and disabled, and some with a preset
 * value, such as the stepper with a fraction. Overlays are wired to their triggers inside the
 * template through references such as #menu and #sheet, and the selection controls get their list
 * the same way. The ids let a single widget be found by a selector, so renaming one breaks whoever
 * looks for it. The class itself only supplies the few values that the template can't write
 * inline.
 */
import { Component, inject } from "@angular/core";
import { ToasterService } from "../toast/ToasterService";
import { UiModule } from "../UiModule";

/** Every widget in its states, named as a screen must name it. */
@Component({
  selector: "ui-gallery",
  imports: [UiModule],
  template: `
    <section>
      <button uiButton><ui-svg-icon uiIconLeft imageUrl="images/revert" size="24" />Rétablir</button>
      <button uiRaisedButton id="toast" (uiTap)="toaster.showSimpleUndoToast('Page supprimée', undefined, 'Annuler')">
        Supprimer
      </button>
      <button uiFlatButton id="hint" [uiOverlayTriggerFor]="hint">Aide</button>
      <button uiButton [disabled]="true">Coller</button>
      <ui-popover #hint>Glissez une photo sur la page.</ui-popover>
    </section>
    <section>
      <button uiToolbarButton imageUrl="images/button/undo" instantTooltip="Annuler"></button>
      <button uiToolbarButton imageUrl="images/button/redo" [disabled]="true">Refaire</button>
      <button uiToolbarButton imageUrl="images/cropRotate" [circleStyle]="true">Recadrer</button>
      <button uiToolbarButton id="menu" imageUrl="images/more_vert" [uiOverlayTriggerFor]="menu">Plus</button>
      <button uiFloatingButton id="sheet" imageUrl="images/plus" title="Ajouter" (uiTap)="sheet.open = true"></button>
      <button uiFloatingButton imageUrl="images/plus" title="Ajouter" [disabled]="true"></button>
      <ui-connected-sheet-menu #menu>
        <button uiSheetMenuItem imageUrl="images/button/copy">Copier</button>
        <button uiSheetMenuItem imageUrl="images/button/paste" disabled>Coller</button>
        <button uiSheetMenuItem imageUrl="images/delete_outline">Supprimer</button>
      </ui-connected-sheet-menu>
      <ui-bottom-sheet #sheet>
        <ui-sheet-menu>
          <button uiSheetMenuItem imageUrl="images/tenzo/camera">Des photos</button>
          <button uiSheetMenuItem imageUrl="images/addText">Un texte</button>
        </ui-sheet-menu>
      </ui-bottom-sheet>
    </section>
    <section>
      <ui-toggle-button uiLabel="Fond perdu" [value]="true" />
      <ui-toggle-button uiLabel="Grille" />
      <ui-toggle-button uiLabel="Règles" [disabled]="true" />
    </section>
    <section>
      <ui-button-toggle-group selectedValue="center">
        <ui-button-toggle value="left" imageUrl="images/align_left" tooltip="À gauche" />
        <ui-button-toggle value="center" imageUrl="images/align_center" tooltip="Au centre" />
        <ui-button-toggle value="right" imageUrl="images/align_right" tooltip="À droite" />
      </ui-button-toggle-group>
      <ui-number-stepper tooltip="Taille" [min]="4" [max]="200" [value]="12.5" />
      <ui-number-stepper tooltip="Quantité" [disabled]="true" />
    </section>
    <section class="equal">
      @for (fullscreen of [false, true]; track fullscreen) {
        <ui-select label="Police" [id]="fullscreen ? 'list' : 'dropdown'" [fullscreen]="fullscreen">
          @for (font of fonts; track font) {
            <ui-option [selected]="font === 'Lora'">{{ font }}</ui-option>
          }
        </ui-select>
      }
    </section>
    <ui-slider tooltip="Zoom" [value]="4" />
    <ui-tab-group selectedTabKey="color">
      <ui-tab key="color" label="Couleur">
        <ui-shade-color-selector selectedColor="#f00" [maxSize]="300" [initialShadeSize]="30" />
      </ui-tab>
      <ui-tab key="designed" label="Motifs">Motifs</ui-tab>
      <ui-tab key="photo" label="Photo" [disabled]="true" />
    </ui-tab-group>
    <ui-simple-color-selector [colors]="['#1f6f5c', '#d98c5f', '#fff']" selectedColor="#d98c5f" />
    <ui-expansion-panel title="Livraison" [open]="true">Sous trois jours.</ui-expansion-panel>
    <h2 [uiEditInPlace]="title" (uiEditInPlaceChange)="title = $event">{{ title }}</h2>
    <ui-search-bar label="Chercher une police" searchPath="name" [data]="records" />
    <ui-selection-list #list>
      <ui-grid [uiGridElementsPerGroup]="4" [uiGridGapSize]="8" role="presentation">
        @for (page of [1, 2, 3, 4]; track page) {
          <ui-selection-list-item [hasSelectionBackground]="true" label="Page {{ page }}">
            <div class="tile">{{ page }}</div>
          </ui-selection-list-item>
        }
      </ui-grid>
    </ui-selection-list>
    <ui-selection-list-controls
      [forList]="list"
      closeText="Fermer"
      selectAllText="Tout sélectionner"
      selectionCountText="Sélection : {0}"
    >
      <ui-modal-bar-button uiSelectionListAction imageUrl="images/delete_outline" text="Supprimer" />
    </ui-selection-list-controls>
  `,
  styles: `
    :host { display: block; padding: 16px; columns: 360px; }
    :host > * { margin: 0 0 16px; break-inside: avoid; }
    section { display: flex; flex-wrap: wrap; align-items: center; gap: 8px; }
    .equal > * { flex: 1; }
    ui-selection-list { display: block; }
    .tile { display: grid; height: 80px; place-items: center; background: #e3dfd7; }
  `,
})
export class Gallery {
  /**
   * Used by the button with the id "toast", whose tap shows an undo toast. It is injected when the
   * gallery is created, so the surrounding injector must be able to supply the service.
   */
  protected readonly toaster = inject(ToasterService);
  /**
   * Options of both selects, the dropdown and the fullscreen list, which the template builds in
   * one loop. "Lora" must stay among them, because the template preselects the option with that
   * name; without it neither select would have a preselected font.
   */
  protected readonly fonts = ["Arvo", "Caveat", "Lora", "Oswald", "Roboto"];
  /**
   * The search bar is told to look under "name", so each font is wrapped in an object: "Arvo"
   * becomes { name: "Arvo" }. Fields are initialised in order, so this one has to stay below
   * fonts.
   */
  protected readonly records = this.fonts.map((name) => ({ name }));
  /**
   * Goes round through the heading: it is displayed, handed to the in-place editor, and replaced
   * by what the editor emits. That is why it alone isn't readonly.
   */
  protected title = "Été en Bretagne";
}
