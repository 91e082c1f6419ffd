/*
 * Gives clinics' scripts a jQuery-like way to send requests through `services.requests`. The
 * options of a script are translated into `RequestOptions`, and `rejectForScript` turns a
 * `RequestError` into a plain object with `error` and `xhr`. A script can pass the `status` and
 * `responseText` of that `xhr` to `getRequestError` to get a text for the failure.
 */
import type { ShellServices } from '../services';
import type { Address } from './operations';
import { failureText, RequestError } from './request-error';
import { keyHeader } from './request-headers';
import type { RequestOptions } from './requests';

const FORM_TYPE = 'application/x-www-form-urlencoded; charset=utf-8';

/** options of a request, as clinics' scripts pass them */
interface ScriptRequest {
  url: Address;
  method?: RequestOptions['method'];
  /** a string is sent unchanged */
  data?: unknown;
  contentType?: string;
  dataType?: RequestOptions['reply'];
  beforeSend?: (request: { setRequestHeader(name: string, value: string): void }) => void;
  complete?: () => void;
}

interface FailedRequest {
  status: number;
  statusText?: string;
  responseText?: string;
}

type JsonOptions = Pick<RequestOptions, 'addPrivateKey'>;

/** Functions of `vemo.server` with which clinics' scripts send requests. */
export const publicRequests = (services: Pick<ShellServices, 'requests' | 'user'>) => ({
  ajax({ url, method, data, contentType = FORM_TYPE, dataType = 'any', beforeSend, complete }: ScriptRequest) {
    const headers: Record<string, string> = {};
    // Runs before the request is sent, so the headers that it sets are complete when `ajax`
    // receives them. The object offers `setRequestHeader` and nothing else of an `XMLHttpRequest`.
    // If a name is set twice in the same spelling, the last value wins.
    beforeSend?.({
      setRequestHeader(name, value) {
        headers[name] = value;
      },
    });
    // A string without a `contentType` is labelled as a form, so a script that sends JSON as text
    // has to name the type itself. Other data goes on as it is, and `contentType` then has no
    // effect.
    const body = typeof data === 'string' ? new Blob([data], { type: contentType }) : data;
    return services.requests
      .ajax(url, { method, body, headers, reply: dataType })
      .catch(rejectForScript)
      .finally(complete);
  },

  getJSON: (url: Address, { addPrivateKey }: JsonOptions = {}) =>
    services.requests.getJSON(url, { addPrivateKey }).catch(rejectForScript),

  /** The iframe of the document viewer passes `timeout`, because merging the pages of a document takes longer than
   *  other requests. */
  postJSON: (url: Address, body?: unknown, { addPrivateKey, timeout }: JsonOptions & { timeout?: number } = {}) =>
    services.requests.ajax(url, { method: 'POST', body, addPrivateKey, timeout }).catch(rejectForScript),

  getRequestError: ({ status, statusText, responseText }: FailedRequest) =>
    failureText({ status, replyText: responseText, isTimeout: statusText === 'timeout' }),

  // Changes the object that the script passes and returns the same one.
  setSecurityHeader: (headers: Record<string, string>) => Object.assign(headers, keyHeader(services.user)),
});

function rejectForScript(error: unknown): never {
  // Other errors reach the script unchanged, without `xhr`.
  if (!(error instanceof RequestError)) throw error;
  const { message, status, replyText } = error;
  // `toString` lets a script show the failure as text: `String(failure)` gives the message instead
  // of '[object Object]'.
  throw { error: message, xhr: { status, responseText: replyText }, toString: () => message };
}
