import { texts } from '../../localization';
import { MissingFileError } from '../helpers/missing-file';
import { isSignedOut } from '../requests/request-error';
import type { ShellServices } from '../services';
import { plainText } from './message-markup';
import { messageText } from './message-text';

interface MessageOptions {
  title?: string;
  /** true if phones have to show `title` too, as the first line of the text */
  needsTitle?: boolean;
}

export interface ConfirmOptions {
  message: string;
  /** labels of the two buttons, separated by a comma; the first one confirms */
  confirmButtons?: string;
  title?: string;
  /** class of the dialog, for clinics' styles */
  modalClass?: string;
  /** True if neither button means "cancel". If the user dismisses the dialog, its promise then never resolves. */
  isChoice?: boolean;
  /** Closes the dialog when this signal is aborted, which counts as "no". A phone's native dialog stays open. */
  signal?: AbortSignal;
}

/** Shows messages and questions, one at a time. */
export class Dialogs {
  /** messages that are open or waiting, by title and text */
  readonly #open = new Map<string, Promise<void>>();

  constructor(
    private readonly services: Pick<
      ShellServices,
      'nativeShell' | 'page' | 'reports' | 'site' | 'user' | 'userStart' | 'windowService'
    >,
  ) {}

  /** Resolves when the message is closed. If the session has expired, also waits until the user has signed in. */
  showMessage(message: unknown, callback?: () => void, options: MessageOptions = {}): Promise<void> | undefined {
    if (message === undefined || message === null || message === '') return undefined;
    if (message instanceof MissingFileError && message.isExplained) return undefined;
    const text = messageText(message, (error) => this.services.reports.trackError(error));
    const isSessionExpired = isSignedOut(text);
    const { user, userStart } = this.services;
    const userKey = user.getUserPrivateData();
    if (isSessionExpired && userStart.isUserGone) return userStart.signInAgain(userKey);
    const key = `${options.title ?? ''}\n${text}`;
    // Several requests may fail for the same reason, but their message is shown only once.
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

  /** Asks the user to confirm, and resolves with whether they did. `no` is ignored if there is no `yes`. */
  async showConfirmWithOptions(options: ConfirmOptions, yes?: () => void, no?: () => void): Promise<boolean> {
    const isConfirmed = await this.#ask(options);
    if (yes) (isConfirmed ? yes : no)?.();
    return isConfirmed;
  }

  /** Returns true and shows a message if there is no connection. `callback` is called immediately, while the message is
   *  still open. */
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
