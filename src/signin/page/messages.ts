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
  /** Nobody expected it. */
  isReported?: boolean;
}

type Say = (failure: Failure) => Said;

const say =
  (key: keyof typeof texts, isReported = false): Say =>
  () => ({ text: String(texts[key]), isReported });
const sayMessage: Say = ({ message = '' }) => ({ text: message });

/** By the code of the failure. Those that end in "Exception" are the user pool's. */
const byCode: Partial<Record<SignInErrorCode | (string & {}), Say>> = {
  UserNotFoundException: say('clientUsernameDoesntExist'),
  // An account that is locked for a while has the same code. Then the right password is refused as well.
  NotAuthorizedException: ({ message = '' }) =>
    say(
      /attempts exceeded/i.test(message) ? 'clientFortgotPasswordLimitExceeded' : 'clientUsernameOrPasswordIncorrect',
    )({}),
  UsernameExistsException: say('clientUsernameExists', true),
  LimitExceededException: say('clientFortgotPasswordLimitExceeded'),
  // The pool says what is missing, and only in English.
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

/** Everything that the page says to the user: one message at a time, each in the place of the one before. */
export class Messages extends ObservableObject {
  text = '';
  title = '';
  readonly #services: Pick<SignInServices, 'reports'>;
  readonly #handled = new WeakSet<object>();

  constructor(services: Pick<SignInServices, 'reports'>) {
    super();
    this.#services = services;
  }

  /** The title stands above it on phones. What is no error needs one of its own. */
  showMessage(text: string, title = texts.clientErrorTitle): void {
    Object.assign(this, { text, title });
  }

  hide(): void {
    this.text = '';
  }

  /** Takes whatever a flow failed with: says it in one text, or nothing for a step that the user cancelled. Reports
   *  what nobody expected. A failure that passes through several hands is said once. */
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

  /** The user has learnt of it in another way. */
  markHandled(failure: unknown): void {
    if (typeof failure === 'object' && failure !== null) this.#handled.add(failure);
  }
}

/** A part of the page could not be loaded. Browsers have no code for it, only these words. */
const isMissingFile = (failure: Failure) =>
  failure instanceof MissingFileError || /imported module|module script|preload CSS/i.test(failure.message ?? '');
