import { format, texts } from '../../localization';
import { MissingFileError } from '../../shell/helpers/missing-file';
import { ObservableObject } from '../../toolkit';
import type { SignInServices } from '../services';
import { isCancelled, type SignInErrorCode } from '../sign-in-error';

interface Failure {
  serverErrorText?: string;
  code?: string;
  inner_code?: string;
  message?: string;
}

interface Said {
  text: string;
  /** true for an unexpected error, which is reported */
  isReported?: boolean;
}

type Say = (failure: Failure) => Said;

const say =
  (key: keyof typeof texts, isReported = false): Say =>
  () => ({ text: String(texts[key]), isReported });
const sayMessage: Say = ({ message = '' }) => ({ text: message });

/** Messages by the error's code. Codes that end in "Exception" come from the user pool. */
const byCode: Partial<Record<SignInErrorCode | (string & {}), Say>> = {
  UserNotFoundException: say('clientUsernameDoesntExist'),
  // This code has two meanings: a wrong password, or an account that is locked for a while after too many attempts.
  NotAuthorizedException: ({ message = '' }) =>
    say(
      /attempts exceeded/i.test(message) ? 'clientFortgotPasswordLimitExceeded' : 'clientUsernameOrPasswordIncorrect',
    )({}),
  UsernameExistsException: say('clientUsernameExists', true),
  LimitExceededException: say('clientFortgotPasswordLimitExceeded'),
  // The user pool's own message says what the password lacks, but only in English.
  InvalidPasswordException: (failure) =>
    texts._language === 'en' ? sayMessage(failure) : say('clientInvalidPasswordPolicy')(failure),
  NetworkingError: say('clientConnectionError'),
  privatekey_error: ({ inner_code = '' }) => ({
    text: format(texts.clientPrivateKeyError, inner_code),
    isReported: true,
  }),
  vemora_login_error: sayMessage,
  google_down: say('clientGoogleServiceDown'),
};

/** Messages to the user. Only one is shown at a time, and each replaces the one before. */
export class Messages extends ObservableObject {
  text = '';
  title = '';
  readonly #services: Pick<SignInServices, 'reports'>;
  readonly #handled = new WeakSet<object>();

  constructor(services: Pick<SignInServices, 'reports'>) {
    super();
    this.#services = services;
  }

  /** Shows a message. On phones, the message has a title, which is "Error" by default. So pass another `title` if the
   *  message isn't an error. */
  showMessage(text: string, title = texts.clientErrorTitle): void {
    Object.assign(this, { text, title });
  }

  hide(): void {
    this.text = '';
  }

  /** Shows an error as a message. Shows nothing if the user has cancelled a step, or if the same error was already
   *  shown. Reports unexpected errors. */
  showError(error: unknown): void {
    const failure = (error ?? {}) as Failure;
    if (this.#handled.has(failure) || isCancelled(failure.code)) return;
    this.markHandled(failure);
    const { text, isReported } = this.#find(failure);
    this.showMessage(text);
    if (isReported) this.#services.reports.trackLoginError(error);
  }

  #find(failure: Failure): Said {
    if (failure.serverErrorText) return { text: failure.serverErrorText };
    const code = isMissingFile(failure) ? 'NetworkingError' : failure.code;
    return (byCode[code ?? ''] ?? say('clientGeneralError', true))(failure);
  }

  /** Marks an error that the user has already seen, so that `showError` ignores it. */
  markHandled(failure: unknown): void {
    if (typeof failure === 'object' && failure !== null) this.#handled.add(failure);
  }
}

/** Returns whether the error means that a file of the page couldn't be loaded. */
const isMissingFile = (failure: Failure) =>
  failure instanceof MissingFileError || /imported module|module script|preload CSS/i.test(failure.message ?? '');
