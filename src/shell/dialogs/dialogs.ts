import { texts } from '../../localization';
import { MissingFileError } from '../helpers/missing-file';
import { isSignedOut } from '../requests/request-error';
import type { ShellServices } from '../services';
import { plainText } from './message-markup';
import { messageText } from './message-text';

interface MessageOptions {
  title?: string;
  /** The text says too little without it. Phones have a title of their own, so there it stands above the text. */
  needsTitle?: boolean;
}

export interface ConfirmOptions {
  message: string;
  /** two labels separated by a comma, the confirming one first */
  confirmButtons?: string;
  title?: string;
  /** class of the page's window, for editions that style it */
  modalClass?: string;
  /** Both buttons go on. Whoever leaves the question in another way wants neither: then there is no answer. */
  isChoice?: boolean;
  /** Takes the question back: it is answered with no. The phone's own questions stay. */
  signal?: AbortSignal;
}

/** Everything that the page says or asks, one at a time. */
export class Dialogs {
  /** what is open or waits for its turn, by title and text */
  readonly #open = new Map<string, Promise<void>>();

  constructor(
    private readonly services: Pick<
      ShellServices,
      'nativeShell' | 'page' | 'reports' | 'site' | 'user' | 'userStart' | 'windowService'
    >,
  ) {}

  /** Takes a text or any error. Resolves when it was closed; after the session-expired text once the user is back.
   *  Requests that fail together say the same: that is shown once, and each caller learns when it was closed. */
  showMessage(message: unknown, callback?: () => void, options: MessageOptions = {}): Promise<void> | undefined {
    if (message === undefined || message === null || message === '') return undefined;
    if (message instanceof MissingFileError && message.isExplained) return undefined;
    const text = messageText(message, (error) => this.services.reports.trackError(error));
    const isSessionExpired = isSignedOut(text);
    const { user, userStart } = this.services;
    const userKey = user.getUserPrivateData();
    if (isSessionExpired && userStart.isUserGone) return userStart.signInAgain(userKey);
    const key = `${options.title ?? ''}\n${text}`;
    let closed = this.#open.get(key);
    if (!closed) {
      closed = this.#alert(text, options).then(() => void this.#open.delete(key));
      this.#open.set(key, closed);
    }
    return closed.then(() => {
      callback?.();
      return isSessionExpired ? userStart.signInAgain(userKey) : undefined;
    });
  }

  showConfirm(message: string, yes?: () => void, no?: () => void): Promise<boolean> {
    return this.showConfirmWithOptions({ message }, yes, no);
  }

  /** Answers true when confirmed. `no` is only called together with a `yes`. */
  async showConfirmWithOptions(options: ConfirmOptions, yes?: () => void, no?: () => void): Promise<boolean> {
    const isConfirmed = await this.#ask(options);
    if (yes) (isConfirmed ? yes : no)?.();
    return isConfirmed;
  }

  /** Says so and answers true when there is no connection. `callback` doesn't wait for the message. */
  checkForOffline(callback?: () => void): boolean {
    if (this.services.site.isOnLine()) return false;
    void this.showMessage(texts.offlineModeMessage);
    callback?.();
    return true;
  }

  #alert(text: string, options: MessageOptions): Promise<void> {
    const { nativeShell, page, windowService } = this.services;
    if (page.isNativeShell) {
      const title = options.needsTitle ? `${options.title}\n` : '';
      return nativeShell.alert(title + plainText(text), texts.alertTitle, texts.alertButton);
    }
    return new Promise((resolve) => windowService.showMessage(text, resolve, options));
  }

  #ask(options: ConfirmOptions): Promise<boolean> {
    const {
      message,
      confirmButtons = texts.confirmButtons,
      title = texts.confirmTitle,
      modalClass,
      isChoice,
      signal,
    } = options;
    const { nativeShell, page, windowService } = this.services;
    if (page.isNativeShell) return nativeShell.confirm(plainText(message), title, confirmButtons.split(','), isChoice);
    return new Promise((resolve) => {
      const [yes, no] = [() => resolve(true), () => resolve(false)];
      windowService.showConfirm(message, yes, no, confirmButtons, title, modalClass, isChoice, signal);
    });
  }
}
