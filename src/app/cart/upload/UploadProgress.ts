import {
  Component,
  computed,
  type ElementRef,
  effect,
  Input,
  inject,
  input,
  type OnDestroy,
  output,
  signal,
  viewChild,
} from "@angular/core";
import { DeviceStatusService } from "../../services/device/DeviceStatusService";
import { askToLeave } from "../../services/dialog/askToLeave";
import { ConfirmService } from "../../services/dialog/ConfirmService";
import { ProgressMeter } from "../../shared/buttons/ProgressMeter";
import { describeFailure } from "../../shared/pages/forms";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { injectByName } from "../../utils/bridge/injectByName";
import { findFileFailure } from "./findFileFailure";
import { isFirstToTell } from "./isFirstToTell";
import type { Progress, UploadContext, UploadService } from "./UploadService";
import "./upload.css";

type State = ReturnType<Progress["getEvent"]>;

const percentText = (percentage?: number | null) =>
  `${Math.round(Math.min(percentage ?? 0, 100))} %`;

/** Shows how far an upload is, and tells the user when it has failed. */
@Component({
  selector: "upload-progress",
  imports: [MessagePipe, ProgressMeter],
  template: `
    <h2 aria-live="polite">{{ stepTitle() }}</h2>
    <div class="upload-side">
      @if (step()?.hasPicture) {
        <div #preview class="upload-picture"></div>
      } @else {
        <div class="upload-icon" [class]="stepId()"></div>
      }
      @if (step()?.hasSubProgress) {
        <progress-meter [label]="stepActionText()" [percentage]="step()?.subProgress ?? null" />
        <span class="secondary">{{ cleanSubPercentage() }}</span>
      }
    </div>
    <div class="upload-main">
      <progress-meter [label]="stepTitle()" [percentage]="totalPercentage()" [indeterminate]="!totalPercentage()" />
      <b>{{ cleanTotalPercentage() }}</b>
      <p class="secondary">{{ stepActionText() }}</p>
      @if (step()?.itemsLeft; as photosLeft) {
        <p class="secondary">
          {{ "app.checkout.upload.details.photosLeft.title" | message }}
          <strong>{{ photosLeft }}</strong>
        </p>
      }
      @if (timeRemaining()) {
        <p class="secondary">
          {{ textKeyPrefix() + ".details.timeRemaining.title" | message }}
          <strong>{{ timeRemaining() }}</strong>
        </p>
      }
    </div>
  `,
})
export class UploadProgress implements OnDestroy {
  private readonly uploads = injectByName<UploadService>("UploadService");
  private readonly confirms = inject(ConfirmService);
  private readonly deviceStatus = inject(DeviceStatusService);
  private readonly preview = viewChild<ElementRef<HTMLElement>>("preview");

  readonly context = input<UploadContext>("upload");
  readonly onFinished = output();
  /** Also after a cancellation, unless the user has left the page for it. */
  readonly onError = output();

  /** The progress whose end is still to come. */
  private running: Progress | null = null;
  /** The answer to the open question whether to leave. */
  private leaving?: Promise<boolean>;
  private readonly state = signal<State | "finished" | null>(null);
  private readonly current = computed(() => {
    const state = this.state();
    return state === "finished" ? null : state;
  });

  protected readonly textKeyPrefix = computed(() =>
    this.context() === "upload" ? "app.checkout.upload" : "app.saveLocalProject",
  );
  protected readonly step = computed(() => this.current()?.step);
  protected readonly stepId = computed(() =>
    this.state() === "finished" ? "finalize" : (this.step()?.id ?? ""),
  );
  protected readonly stepTitle = computed(() => {
    const prefix = this.textKeyPrefix();
    if (!this.stepId()) return nuvel.message("app.loading.defaultMessage");
    const name = nuvel.message(`${prefix}.step.${this.stepId()}.title`);
    const state = this.current();
    return state
      ? nuvel.message(`${prefix}.mainTitle`, state.stepIndex + 1, state.stepCount, name)
      : name;
  });
  protected readonly stepActionText = computed(() => {
    const action = this.step()?.action;
    return action ? nuvel.message(`app.checkout.upload.action.${action}`) : "";
  });
  protected readonly totalPercentage = computed(() =>
    this.state() === "finished" ? 100 : (this.step()?.progress ?? null),
  );
  protected readonly cleanTotalPercentage = computed(() => percentText(this.totalPercentage()));
  protected readonly cleanSubPercentage = computed(() => percentText(this.step()?.subProgress));
  protected readonly timeRemaining = computed(() => this.current()?.remainingTime);

  constructor() {
    // An image gets its source when its preview is ready, which is announced with the same element.
    const source = computed(() => this.step()?.picture?.src);
    const turn = computed(() => this.step()?.picture?.className ?? "");
    effect(() => {
      if (source() === undefined) return;
      const block = document.createElement("div");
      block.className = `uploadProgress-preview ${turn()}`;
      if (source()) block.style.backgroundImage = `url(${JSON.stringify(source())})`;
      else block.classList.add("loading");
      this.preview()?.nativeElement.replaceChildren(block);
    });
  }

  @Input() set progress(progress: Progress | null) {
    this.stop();
    if (!progress) return;
    this.running = progress;
    this.deviceStatus.addOnlineListener(this.handleConnection, this);
    // Its first step may have begun before this screen was there.
    this.show(progress.getEvent());
    for (const list of eventsOf(progress)) list.add(this.show, this);
    progress.then(
      () => {
        if (progress === this.running) this.finish();
      },
      (reason) => {
        if (progress === this.running) this.fail(reason);
      },
    );
  }

  get isUploading(): boolean {
    return this.running !== null;
  }

  ngOnDestroy(): void {
    this.stop();
  }

  /** Leaving ends the upload, so the user is asked first. */
  async canDeactivate(): Promise<boolean> {
    if (!this.running) return true;
    const question = nuvel.message("app.checkout.upload.error.leaving");
    this.leaving = askToLeave(this.confirms, question, this.running);
    const isConfirmed = await this.leaving;
    this.leaving = undefined;
    if (!isConfirmed) return false;
    this.stop();
    this.uploads.cancelCurrentUpload();
    return true;
  }

  private show(state: State): void {
    this.state.set(state);
  }

  private stop(): void {
    if (this.running) for (const list of eventsOf(this.running)) list.remove(this.show, this);
    this.running = null;
    this.deviceStatus.removeOnlineListener(this.handleConnection, this);
  }

  private finish(): void {
    this.stop();
    this.state.set("finished");
    this.onFinished.emit();
  }

  private handleConnection(online: boolean): void {
    if (online || this.context() !== "upload") return;
    this.fail(nuvel.message("app.upload.errorLostConnection"));
    this.uploads.cancelCurrentUpload();
  }

  private async fail(reason: unknown): Promise<void> {
    const progress = this.running;
    this.stop();
    const key = `app.${this.context()}.error`;
    this.onError.emit();
    // It closes with the upload, and the customer reads one thing after the other.
    await this.leaving;
    if (reason === nuvel.CancelablePromise.PROMISE_CANCELED) return;
    if (!progress || !isFirstToTell(progress)) return;
    this.confirms.alert(nuvel.message(key, describe(reason))).catch(() => undefined);
  }
}

function eventsOf(progress: Progress): readonly nuvel.ListenerList<State>[] {
  return [
    progress.onStep(),
    progress.onStepAction(),
    progress.onStepProgress(),
    progress.onStepSubProgress(),
    progress.onStepPicture(),
    progress.onProgress(),
  ];
}

function describe(reason: unknown): string {
  if (qem.error.isNetworkFailure(reason)) return nuvel.message("app.upload.errorLostConnection");
  // Their texts are for developers.
  const isForDevelopers = [nuvel.IllegalArgumentError, nuvel.IllegalStateError, TypeError].some(
    (kind) => reason instanceof kind,
  );
  if (isForDevelopers) return nuvel.message("app.upload.errorUnknown");
  const told = findFileFailure(reason) ?? (reason as { readonly message?: string } | undefined);
  return describeFailure(told?.message || reason, "app.upload.errorUnknown");
}
