import { texts } from '../../localization';
import { wait } from '../helpers/wait';

/** what is known about a failed request */
export interface Failure {
  /** 0 if there was no reply */
  status: number;
  replyText?: string;
  isTimeout?: boolean;
  settled?: Promise<unknown>;
}

/** Longest time in milliseconds that a slow service may still need to carry out a request after its time-out. */
export const LATEST_ARRIVAL = 30_000;

/** Error of a failed request. Its message can be shown to the user. */
export class RequestError extends Error {
  constructor(
    /** text for the user */
    message: string,
    /** HTTP status, or 0 if there was no reply */
    readonly status: number,
    readonly replyText = '',
    readonly isTimeout = false,
    /** After a time-out, the service may still carry out the request. This promise resolves once that can't happen any
     *  more. If it is undefined, there is nothing to wait for. */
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

/** Returns whether the service has refused the request. After any other error, the data may have been stored. */
export const isRefused = (error: unknown): boolean =>
  error instanceof RequestError && error.status >= 400 && error.status < 500;

/** Status codes of temporary refusals: time-out, too early, too many requests. */
const PASSING = [408, 425, 429];

/** Returns whether the request can succeed later, because the service hasn't refused it for good. */
export const mayWorkLater = (error: unknown): boolean =>
  error instanceof RequestError && (!isRefused(error) || PASSING.includes(error.status));

/** Returns whether the session has ended, so that the user has to sign in again. Takes an error, or its stored
 *  message. */
export const isSignedOut = (problem: unknown): boolean =>
  problem instanceof RequestError ? problem.status === 401 : String(problem) === texts.sessionExpiredError;

/** Returns whether the service has refused a request for good, for example because a record doesn't exist. */
export const isDenied = (error: unknown): boolean => isRefused(error) && !mayWorkLater(error) && !isSignedOut(error);

/** After a time-out, the service may still carry out the request. Resolves when that can't happen any more, so that the
 *  caller can safely look for the result or send the next change. After other errors, resolves at once. */
export const untilSettled = async (error: unknown): Promise<void> => {
  if (error instanceof RequestError) await error.settled;
};

/** Creates the error for a request that wasn't sent, because there is no connection. */
export const offlineError = (): RequestError => new RequestError(texts.offlineModeMessage, 0);

const CONFLICT = 409;

/** Creates the error for a change that wasn't sent, because another device has changed the same data. */
export const conflictError = (text: string): RequestError => new RequestError(text, CONFLICT);

export const isConflict = (error: unknown): boolean => error instanceof RequestError && error.status === CONFLICT;

/** Returns a new error with the text for a missing connection if `error` comes from a failed request. After a sign-out
 *  or a conflict, returns `error` itself. */
export const asOffline = (error: unknown): unknown =>
  error instanceof RequestError && !isSignedOut(error) && !isConflict(error)
    ? new RequestError(texts.offlineModeMessage, 0, '', error.isTimeout, error.settled)
    : error;

/** Returns the text that is shown in place of data that couldn't be read. Without `error`, the text says that there is
 *  no connection. */
export const unreadText = (error: unknown = offlineError()): string =>
  error instanceof RequestError ? error.message : texts.generalError;

/** Returns whether an HTML page came in place of the service's reply, for example from a proxy, from a network that
 *  requires a sign-in, or during maintenance. */
export const isPage = (replyText: string): boolean => /^\s*<(!doctype|html)\b/i.test(replyText);

/** Returns the text for the user about a failed request. */
export function failureText({ status, replyText, isTimeout }: Failure): string {
  if (status === 0) return isTimeout ? texts.timeoutMessage : texts.offlineModeMessage;
  if (status === 401) return texts.sessionExpiredError;
  // The service's replies with status 400 are written for the user.
  if (status === 400 && replyText && !isPage(replyText)) return replyText;
  return texts.serverErrorMessage;
}
