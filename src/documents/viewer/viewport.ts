import { texts } from '../../localization';
import { RequestError } from '../../shell/requests/request-error';
import { ObservableObject } from '../../toolkit';
import type { ImageSurface, Measure } from './image-surface';
import type { ImageGroup } from './model/image-groups';
import { moveBy, type Place, type Point, WHOLE, zoomAt } from './model/place';
import type { OpenSurface } from './open-surface';
import { FileUnreadable } from './service-files';

const RETRY = 3000;
const FRAME_RATE = 10;

/** Reports faults of the page's code. Failed requests and unreadable files are no faults, and the user sees a message
 *  about them. */
function report(error: unknown): void {
  if (!(error instanceof RequestError || error instanceof FileUnreadable)) reportError(error);
}

const messageFor = (error: unknown): string =>
  error instanceof FileUnreadable ? texts.viewerUnreadable : texts.imageClientUnavailableMessage;

/** View model of one viewport: loads the pictures of a group, shows one of them, and keeps its zoom and position. */
export class Viewport extends ObservableObject {
  /** true while the first picture is loading, and after it has failed to load */
  isWaiting = true;
  /** text in place of the picture */
  message = '';
  hasFailed = false;
  /** true if the file can't be drawn, so another try wouldn't help */
  isUnreadable = false;
  /** how much of the first picture has arrived, from 0 to 1; undefined while unknown */
  progress?: number;
  /** address of a preview that is shown until the picture has loaded */
  preview = '';
  /** index of the slice shown */
  index = 0;
  /** number of slices that have arrived */
  arrived = 0;
  isPlaying = false;
  place: Place = WHOLE;

  #element?: HTMLElement;
  #surface?: ImageSurface;
  #clip?: ReturnType<typeof setInterval>;
  #retry?: ReturnType<typeof setTimeout>;
  /** Number of the latest load. Results of earlier loads are dropped. */
  #run = 0;
  #isShowing = false;
  #wanted?: number;

  constructor(
    public group: ImageGroup,
    private readonly openSurface: OpenSurface,
  ) {
    super();
  }

  get isStack(): boolean {
    return this.group.images.length > 1;
  }

  /** False for photos and scanned documents, because they have no scale for measuring. */
  get canMeasure(): boolean {
    return !this.isWaiting && Boolean(this.#surface?.measure);
  }

  /** Loads the group's first picture into `element`. */
  open(element: HTMLElement): void {
    this.#element = element;
    void this.#load();
  }

  showGroup(group: ImageGroup): void {
    this.close();
    this.group = group;
    void this.#load();
  }

  tryAgain(): void {
    void this.#load();
  }

  close(): void {
    this.stopClip();
    clearTimeout(this.#retry);
    this.#run++;
    this.#dropPreview();
    this.#surface?.dispose();
    this.#surface = undefined;
  }

  /** Shows a slice. Requests that come while another slice is being drawn replace each other, so only the last one is
   *  shown. */
  async showSlice(index: number): Promise<void> {
    if (this.isWaiting) return;
    this.#wanted = Math.min(this.group.images.length - 1, Math.max(0, index));
    if (this.#isShowing) return;
    this.#isShowing = true;
    const run = this.#run;
    try {
      while (this.#wanted !== undefined && run === this.#run) {
        const next: number = this.#wanted;
        this.#wanted = undefined;
        this.index = next;
        await this.#surface?.show(next);
      }
      if (run === this.#run) this.message = '';
    } catch (error) {
      report(error);
      if (run !== this.#run) return;
      this.stopClip();
      this.isUnreadable = error instanceof FileUnreadable;
      this.message = messageFor(error);
    } finally {
      if (run === this.#run) this.#isShowing = false;
    }
  }

  scroll(by: number): Promise<void> {
    return this.showSlice((this.#wanted ?? this.index) + by);
  }

  playClip(): void {
    this.stopClip();
    this.isPlaying = true;
    const step = () => {
      if (!this.#isShowing) void this.showSlice((this.index + 1) % this.group.images.length);
    };
    this.#clip = setInterval(step, 1000 / (this.#surface?.frameRate ?? FRAME_RATE));
  }

  stopClip(): void {
    clearInterval(this.#clip);
    this.isPlaying = false;
  }

  zoomAt(factor: number, point?: Point): void {
    this.#put(zoomAt(this.place, factor, point));
  }

  moveBy(by: Point): void {
    const { clientWidth: width, clientHeight: height } = this.#element!;
    this.#put(moveBy(this.place, by, { width, height }));
  }

  fit(): void {
    this.#put(WHOLE);
  }

  changeWindow(right: number, down: number): void {
    if (!this.isWaiting) this.#surface?.changeWindow(right, down);
  }

  invert(): void {
    this.#surface?.invert();
  }

  measure(measure: Measure | undefined): void {
    this.#surface?.measure?.(measure);
  }

  cancelMeasure(): void {
    this.#surface?.cancelMeasure?.();
  }

  resize(): void {
    if (this.isWaiting) return;
    this.#surface?.resize();
    this.#put(this.place);
  }

  #dropPreview(): void {
    URL.revokeObjectURL(this.preview);
    this.preview = '';
  }

  #put(place: Place): void {
    if (this.isWaiting) return;
    this.place = place;
    this.#surface?.place(place);
  }

  async #load(isSecond = false): Promise<void> {
    const run = ++this.#run;
    const isCurrent = () => run === this.#run;
    // A slice of the previous group may still be loading. It must not keep this group's slices waiting.
    this.#isShowing = false;
    this.#wanted = undefined;
    Object.assign(this, {
      isWaiting: true,
      hasFailed: false,
      isUnreadable: false,
      message: texts.imageClientLoadingMessage,
      progress: undefined,
      index: 0,
      arrived: 0,
      place: WHOLE,
    });
    let surface: ImageSurface | undefined;
    try {
      surface = await this.openSurface(this.#element!, this.group, {
        onPreview: (picture) => {
          if (isCurrent() && this.isWaiting) this.preview = URL.createObjectURL(picture);
        },
        onProgress: (part) => {
          // At 1, the file has arrived, but the imaging library may still be loading. So the progress is unknown again.
          if (isCurrent()) this.progress = part < 1 ? part : undefined;
        },
        onArrived: (count) => {
          if (isCurrent()) this.arrived = count;
        },
      });
      if (isCurrent()) await surface.show(0);
    } catch (error) {
      report(error);
      surface?.dispose();
      if (!isCurrent()) return;
      this.isUnreadable = error instanceof FileUnreadable;
      if (!isSecond && !this.isUnreadable) {
        this.#retry = setTimeout(() => void this.#load(true), RETRY);
        return;
      }
      this.hasFailed = true;
      this.message = messageFor(error);
      return;
    }
    if (!isCurrent()) {
      surface.dispose();
      return;
    }
    this.#surface = surface;
    this.message = '';
    this.isWaiting = false;
    this.#dropPreview();
    this.trigger('change', { field: 'isWaiting' });
  }
}
