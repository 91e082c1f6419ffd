import { texts } from '../../localization';
import { MissingFileError } from '../helpers/missing-file';
import { RequestError } from '../requests/request-error';

/** Error of the `FetchClient` or of another REST client. Each client has its own class for such errors, so
 *  `isRestClientError` checks the name. */
interface RestClientError extends Error {
  code: string;
}

const isRestClientError = (error: Error): error is RestClientError => error.name === 'RestClientError';

function restClientText({ code, message }: RestClientError): string {
  switch (code) {
    case 'networkError':
      return texts.offlineModeMessage;
    case 'timeoutError':
      return texts.timeoutMessage;
    case 'sessionExpiredError':
      return texts.sessionExpiredError;
    case 'serverError':
      return texts.serverErrorMessage;
    case 'apiError':
      return message ? texts.apiErrorInfo + message : texts.serverErrorMessage;
    default:
      return texts.generalError;
  }
}

/** Converts a message or an error to a text for the user. Calls `report` for each error that isn't a `RequestError`,
 *  and for each value without a text. */
export function messageText(message: unknown, report: (error: unknown) => void): string {
  if (typeof message === 'string') return message;
  if (message instanceof Error && !(message instanceof RequestError)) {
    report(message);
    if (message instanceof MissingFileError) return texts.timeoutMessage;
    return isRestClientError(message) ? restClientText(message) : texts.generalError;
  }
  const text = ownText(message);
  if (!text) report(texts.generalError);
  return text || texts.generalError;
}

/** Returns the value as text, or undefined if that would be "[object Object]". */
function ownText(value: unknown): string | undefined {
  const convert = (value as object).toString as unknown;
  return typeof convert === 'function' && convert !== Object.prototype.toString ? String(value) : undefined;
}
