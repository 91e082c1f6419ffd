import { texts } from '../../localization';
import { wait } from '../helpers/wait';

/** What is known of a failed exchange. */
export interface Failure {
  /** 0 without an answer */
  status: number;
  replyText?: string;
  isTimeout?: boolean;
  settled?: Promise<unknown>;
}

/** A service that was too slow for an answer still does its work. */
export const LATEST_ARRIVAL = 30_000;

/** A failed request. Its text can be shown as it is. */
export class RequestError extends Error {
  constructor(
    /** localized */
    message: string,
    /** 0 without an answer */
    readonly status: number,
    readonly replyText = '',
    readonly isTimeout = false,
    /** Ends when nothing arrives any more of what was sent. */
    readonly settled: Promise<unknown> | undefined = isTimeout ? wait(LATEST_ARRIVAL) : undefined,
  ) {
    super(message);
    this.name = 'RequestError';
  }

  static of(failure: Failure): RequestError {
    const { isTimeout, replyText, settled, status } = failure;
    return new RequestError(failureText(failure), status, replyText, isTimeout, settled);
  }

  override toString(): string {
    return this.message;
  }
}

/** The service has said no: nothing was stored. After every other failure (no answer, a gateway's, one that can't be read)
 *  nobody knows: what makes a record goes through the `RecordSender`. */
export const isRefused = (error: unknown): boolean =>
  error instanceof RequestError && error.status >= 400 && error.status < 500;

/** Too slow, too early, too many at once: the service would have answered another time. */
const PASSING = [408, 425, 429];

/** Trying again later can help: nobody has said no for good. */
export const mayWorkLater = (error: unknown): boolean =>
  error instanceof RequestError && (!isRefused(error) || PASSING.includes(error.status));

/** The session has ended: only a new sign-in helps. Takes the error, or the words that were kept of it. */
export const isSignedOut = (problem: unknown): boolean =>
  problem instanceof RequestError ? problem.status === 401 : String(problem) === texts.sessionExpiredError;

/** The service has said no, and goes on saying it: no other failure can mean that something is gone. Who may not read something
 *  goes by what is known here; after any other failure that may be out of date, or lack what has just arrived. */
export const isDenied = (error: unknown): boolean => isRefused(error) && !mayWorkLater(error) && !isSignedOut(error);

/** Ends when nothing arrives any more of what has failed so: before that, what comes next could be overtaken. */
export const untilSettled = async (error: unknown): Promise<void> => {
  if (error instanceof RequestError) await error.settled;
};

/** There is no connection, so nothing was sent. */
export const offlineError = (): RequestError => new RequestError(texts.offlineModeMessage, 0);

const CONFLICT = 409;

/** Another device was quicker: what the service has by now speaks against it, so nothing was sent. */
export const conflictError = (text: string): RequestError => new RequestError(text, CONFLICT);

export const isConflict = (error: unknown): boolean => error instanceof RequestError && error.status === CONFLICT;

/** Whatever went wrong, the patient can only try again later. Who is signed out has to learn that, though, and what another
 *  device has done; and a mistake of ours stays one. */
export const asOffline = (error: unknown): unknown =>
  error instanceof RequestError && !isSignedOut(error) && !isConflict(error)
    ? new RequestError(texts.offlineModeMessage, 0, '', error.isTimeout, error.settled)
    : error;

/** What stands in the place of what couldn't be read. Nothing is known of it without a connection. */
export const unreadText = (error: unknown = offlineError()): string =>
  error instanceof RequestError ? error.message : texts.generalError;

/** A page has answered in the service's place: that of a proxy, of a network that wants a sign-in, or of a maintenance. */
export const isPage = (replyText: string): boolean => /^\s*<(!doctype|html)\b/i.test(replyText);

/** What the user reads of a failed request. */
export function failureText({ status, replyText, isTimeout }: Failure): string {
  if (status === 0) return isTimeout ? texts.timeoutMessage : texts.offlineModeMessage;
  if (status === 401) return texts.sessionExpiredError;
  // The service writes these replies for the user.
  if (status === 400 && replyText && !isPage(replyText)) return replyText;
  return texts.serverErrorMessage;
}
