import { ChangeDetectionStrategy, Component, computed, input } from "@angular/core";
import { MessagePipe } from "../../../../shared/pipes/MessagePipe";
import { CurationDateFormatterPipe } from "../../sdk/CurationDateFormatterPipe";
import type { Event } from "../../service/eventStore";

@Component({
  selector: "curation-event-card",
  imports: [CurationDateFormatterPipe, MessagePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <div class="cover" [style.background-image]="event().cover"></div>
    <strong>{{ places() }}</strong>
    <p>
      {{ event() | curationDateFormatter }} · {{ "app.curation.pictureCount" | message: event().pictureCount }}
      @if (debug()) {
        · #{{ event().id }} · {{ event().assets[0].vrimage.name }}
      }
    </p>
  `,
  styles: `
    :host { display: flex; flex-direction: column; height: 100%; overflow: hidden; border-radius: var(--r-m); background: var(--paper); box-shadow: var(--shadow-1); }
    .cover { flex: auto; margin-bottom: var(--s2); background: var(--line) center / cover; }
    strong, p { flex: none; height: 24px; padding-inline: var(--s4); overflow: hidden; text-overflow: ellipsis; white-space: nowrap; }
    p { margin-bottom: var(--s1); color: var(--ink-soft); font-size: var(--t14); }
  `,
})
export class EventCard {
  readonly event = input.required<Event>();
  readonly debug = input(false);

  protected readonly places = computed(() => {
    const tags = this.event().geoTags;
    return tags ? [...tags.geoTags, ...tags.geoTagsHigherLevel].join(", ") : "";
  });
}
