import { openWindow } from '../dialogs/open-window';
import { missingFile } from '../helpers/missing-file';
import NewVersionWindow from './NewVersionWindow.vue';

/** A page loads its own files as modules. */
const OWN_FILE = /<script type="module"[^>]* src="([^"]+)"/;
/** A page as young as that isn't loaded anew by itself: two versions that answer by turns would never let it rest. */
const YOUTH = 60_000;
/** What is asked for so soon after a press is what the user wants. */
const PRESS_TIME = 5000;
/** milliseconds between two looks when nothing is missing */
const PATIENCE = 3_600_000;

/** Whether the site answers this address with another version than the one that is open. */
async function isReplaced(): Promise<boolean> {
  const reply = await fetch(location.href, { cache: 'no-cache' }).catch(() => undefined);
  const file = reply?.ok && OWN_FILE.exec(await reply.text())?.[1];
  return Boolean(file) && !document.querySelector(`script[src="${file}"]`);
}

/** Brings an open page to the version that has taken its place on the site: its own files may be gone, and then most
 *  steps lead nowhere. It is loaded anew at a step of the user that loses nothing, or asks. */
export class NewVersion {
  #isThere = false;
  #lookedAt = performance.now();
  #pressedAt = Number.NEGATIVE_INFINITY;
  /** when the user chose to stay */
  #stayedAt = Number.NEGATIVE_INFINITY;
  #look?: Promise<void>;
  #answer?: Promise<void>;

  constructor(
    /** Something would be lost with the page, such as a call. */
    private readonly isHeld: () => boolean,
    private readonly reload = () => location.reload(),
  ) {}

  follow(): void {
    missingFile.explain = (askedAt) => this.#onMissingFile(askedAt);
    // The browser's own memory of a press is too short for a slow line.
    const notePress = () => {
      this.#pressedAt = performance.now();
    };
    for (const press of ['click', 'keydown']) document.addEventListener(press, notePress, true);
    document.addEventListener('visibilitychange', () => {
      if (!document.hidden && performance.now() - this.#lookedAt > PATIENCE) void this.#lookForIt();
    });
  }

  /** For a moment at which the user leaves what they did. Answers whether the page goes. */
  takeOver(): boolean {
    const isReady = this.#isThere && performance.now() > YOUTH && !this.isHeld();
    if (isReady) this.reload();
    return isReady;
  }

  async #onMissingFile(askedAt: number): Promise<boolean> {
    // One step may need several files, and they learn of it at different times.
    if (askedAt < this.#stayedAt) return true;
    if (!this.#isThere) await this.#lookForIt();
    // What is fetched ahead disturbs nobody.
    if (!this.#isThere || this.#pressedAt < askedAt - PRESS_TIME) return false;
    // Nobody reads of a failure while the page goes.
    if (this.takeOver()) await new Promise(() => {});
    await this.#ask();
    return true;
  }

  #lookForIt(): Promise<void> {
    this.#look ??= isReplaced().then((isThere) => {
      this.#isThere ||= isThere;
      this.#lookedAt = performance.now();
      this.#look = undefined;
    });
    return this.#look;
  }

  /** Resolves when the user stays. */
  #ask(): Promise<void> {
    this.#answer ??= new Promise<void>((onStay) => {
      openWindow(NewVersionWindow, { onReload: this.reload, onStay });
    }).finally(() => {
      this.#answer = undefined;
      this.#stayedAt = performance.now();
      // Whoever presses "Cancel" wants nothing else.
      this.#pressedAt = Number.NEGATIVE_INFINITY;
    });
    return this.#answer;
  }
}
