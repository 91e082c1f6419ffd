import { texts } from '../../localization';
import { MissingFileError } from '../helpers/missing-file';
import { RequestError } from '../requests/request-error';

/** Errors of the fetch client; other clients of the service raise them too, so they are known by their name. */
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

/** The one text that the user reads for a text, a failed request or any other error. `report` gets what the request
 *  road hasn't reported already. */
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

/** Nothing for a record without a conversion of its own: nobody should read "[object Object]". */
function ownText(value: unknown): string | undefined {
  const convert = (value as object).toString as unknown;
  return typeof convert === 'function' && convert !== Object.prototype.toString ? String(value) : undefined;
}
