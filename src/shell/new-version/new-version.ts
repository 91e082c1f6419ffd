import { openWindow } from '../dialogs/open-window';
import { missingFile } from '../helpers/missing-file';
import NewVersionWindow from './NewVersionWindow.vue';

/** finds the file that a page loads as its module */
const OWN_FILE = /<script type="module"[^>]* src="([^"]+)"/;
/** Milliseconds after the start of a page during which it never reloads by itself. Otherwise it could reload for ever
 *  if the site's servers have different versions. */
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

/** Reloads an open page when the site has a new version. The old files may be gone, and buttons that need them would do
 *  nothing. The page reloads when the user changes to another section, or presses a button that needs a missing file.
 *  If a reload would end something, such as a call, a change of section doesn't reload the page, and the button opens a
 *  dialog that asks whether to reload. */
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
    // Remembers the time of each press, to tell later whether the user is waiting for a missing file. The browser's own
    // `userActivation` ends too early for that on a slow connection.
    const notePress = () => {
      this.#pressedAt = performance.now();
    };
    for (const press of ['click', 'keydown']) document.addEventListener(press, notePress, true);
    document.addEventListener('visibilitychange', () => {
      if (!document.hidden && performance.now() - this.#lookedAt > PATIENCE) void this.#lookForIt();
    });
  }

  /** Reloads the page if the site has a new version, the page is older than `YOUTH`, and a reload would end nothing.
   *  Call this when the user changes to another section. Returns whether the page is being reloaded. */
  takeOver(): boolean {
    const isReady = this.#isThere && performance.now() > YOUTH && !this.isHeld();
    if (isReady) this.reload();
    return isReady;
  }

  async #onMissingFile(askedAt: number): Promise<boolean> {
    // One press may request several files, which fail at different times. If this file was requested before the user
    // chose to keep the old version, the user already knows why it is missing.
    if (askedAt < this.#stayedAt) return true;
    if (!this.#isThere) await this.#lookForIt();
    // Nothing is explained if the site has no new version. Nothing is explained for a prefetched file either, because
    // the user isn't waiting for it.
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
      // Forgets the press that has closed the dialog. Otherwise, the user would seem to be waiting for a file that is
      // prefetched soon after this press.
      this.#pressedAt = Number.NEGATIVE_INFINITY;
    });
    return this.#answer;
  }
}
