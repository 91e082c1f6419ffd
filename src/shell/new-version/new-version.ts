import { openWindow } from '../dialogs/open-window';
import { missingFile } from '../helpers/missing-file';
import NewVersionWindow from './NewVersionWindow.vue';

/** finds the file that a page loads as its module */
const OWN_FILE = /<script type="module"[^>]* src="([^"]+)"/;
/** A page younger than this many milliseconds never reloads by itself, which prevents endless reloads. */
const YOUTH = 60_000;
/** If a file is requested within this many milliseconds after a press, the user is waiting for that file. */
const PRESS_TIME = 5000;
/** When the user returns to the page, it checks for a new version if the last check was more than this many
 *  milliseconds ago. */
const PATIENCE = 3_600_000;

/** Resolves with whether the site now has another version of this page. */
async function isReplaced(): Promise<boolean> {
  const reply = await fetch(location.href, { cache: 'no-cache' }).catch(() => undefined);
  const file = reply?.ok && OWN_FILE.exec(await reply.text())?.[1];
  return Boolean(file) && !document.querySelector(`script[src="${file}"]`);
}

/** Reloads an open page when the site has a new version, because buttons may need files that no longer exist. */
export class NewVersion {
  #isThere = false;
  #lookedAt = performance.now();
  #pressedAt = Number.NEGATIVE_INFINITY;
  /** time at which the user chose to keep the old version */
  #stayedAt = Number.NEGATIVE_INFINITY;
  #look?: Promise<void>;
  #answer?: Promise<void>;

  constructor(
    /** returns whether a reload would end something, such as a call */
    private readonly isHeld: () => boolean,
    private readonly reload = () => location.reload(),
  ) {}

  follow(): void {
    missingFile.explain = (askedAt) => this.#onMissingFile(askedAt);
    const notePress = () => {
      this.#pressedAt = performance.now();
    };
    for (const press of ['click', 'keydown']) document.addEventListener(press, notePress, true);
    document.addEventListener('visibilitychange', () => {
      if (!document.hidden && performance.now() - this.#lookedAt > PATIENCE) void this.#lookForIt();
    });
  }

  /** Reloads the page for a new version, unless that interrupts the user. Returns whether a reload has begun. */
  takeOver(): boolean {
    const isReady = this.#isThere && performance.now() > YOUTH && !this.isHeld();
    if (isReady) this.reload();
    return isReady;
  }

  async #onMissingFile(askedAt: number): Promise<boolean> {
    // After this file was requested, the user has chosen to keep the old version. So the user already knows why files
    // are missing, and `true` tells the caller to show no error.
    if (askedAt < this.#stayedAt) return true;
    if (!this.#isThere) await this.#lookForIt();
    // Asks nothing if the user isn't waiting for the file. The user is waiting if the last press came shortly before
    // the request, or after it.
    if (!this.#isThere || this.#pressedAt < askedAt - PRESS_TIME) return false;
    // While the page reloads, the returned promise stays pending, so that the caller shows no error.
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

  /** Asks whether to reload the page. Resolves when the user refuses. */
  #ask(): Promise<void> {
    this.#answer ??= new Promise<void>((onStay) => {
      openWindow(NewVersionWindow, { onReload: this.reload, onStay });
    }).finally(() => {
      this.#answer = undefined;
      this.#stayedAt = performance.now();
      // Forgets the press that has just closed this dialog. When the user presses something and a file that is
      // requested shortly afterwards is missing, the dialog opens. Without this line, closing the dialog could open it
      // again at once.
      this.#pressedAt = Number.NEGATIVE_INFINITY;
    });
    return this.#answer;
  }
}
