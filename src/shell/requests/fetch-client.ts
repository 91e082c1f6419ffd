/*
 * Sends requests to the site's API and turns replies into values and failures into errors with a
 * code. `fetchApi` is the way in for JSON and builds on `fetchRequest`, which adds headers and a
 * time limit, sends the request and returns the raw reply. For a failed reply, `fetchRequest` has
 * `readErrorDetails` run the callbacks and work out the code and message. Nothing is kept between
 * requests.
 */
import type { ShellServices } from '../services';
import { stored } from '../storage/keys';
import { parseJson } from '../storage/stored-value';
import { keyHeader } from './request-headers';
import { RestClientError } from './rest-client-error';
import { TimeLimit } from './time-limit';

/**
 * A header whose value is null or undefined isn't sent.
 */
type Headers = Record<string, string | null | undefined>;

interface FetchOptions extends Omit<RequestInit, 'headers'> {
  /** if "Content-Type" is null, the browser chooses the type that matches the body */
  headers?: Headers;
  addPrivateKey?: boolean;
}

/**
 * `onSend` gets the same object that is read for `fetch` afterwards, so changes made to it there
 * take effect.
 */
interface SentRequest {
  url: string;
  options: RequestInit;
}

interface Callbacks {
  onSend?: (request: SentRequest) => void;
  onUnauthorized?: (reply: Response, request: SentRequest) => void;
  onAccessForbidden?: (reply: Response, request: SentRequest) => void;
}

interface FailedReply {
  reply: Response;
  request: SentRequest;
  callbacks: Callbacks;
}

const JSON_ONLY = 'application/json';
/**
 * Any other status gives "serverError", unless the reply has a code of its own.
 */
const codes: Record<number, string> = { 400: 'apiError', 401: 'sessionExpiredError' };

/** Sends requests for clinics' scripts. Adds the service's headers, and rejects with a `RestClientError`. */
export class FetchClient {
  constructor(private readonly services: Pick<ShellServices, 'site' | 'user'>) {}

  /** Resolves with undefined for an empty reply, with the text of a text reply, or else with the parsed JSON. */
  fetchApi = async (path: string, options: FetchOptions = {}, callbacks: Callbacks = {}): Promise<unknown> => {
    if ((options.headers?.Accept ?? JSON_ONLY) !== JSON_ONLY)
      throw new Error('fetchApi should be used only with api endpoints which return JSON');
    const reply = await this.fetchRequest(path, options, callbacks);
    // Replies with these statuses have no body, so parsing them as JSON would fail.
    if (reply.status === 204 || reply.status === 304) return;
    if (isText(reply)) return reply.text();
    return reply.json().catch((error: Error) => {
      throw new RestClientError(error.message, 'serverError', reply);
    });
  };

  async fetchRequest(path: string, options: FetchOptions = {}, callbacks: Callbacks = {}): Promise<Response> {
    // A caller that passes its own signal decides itself when to give up, so no time limit is
    // started.
    const limit = options.signal ? undefined : new TimeLimit();
    // The caller's options come after the defaults and can replace them, for example `redirect`.
    // `headers` has to come last, or the caller's own headers would replace the merged ones.
    const request: SentRequest = {
      url: this.services.site.apiRoot + path,
      options: {
        credentials: 'same-origin',
        redirect: 'error',
        signal: limit?.signal,
        ...options,
        headers: this.#headers(options),
      },
    };
    callbacks.onSend?.(request);
    let reply: Response;
    try {
      // This wait is inside the `try`, so it counts towards the time limit, and its failure is
      // reported like one of the network.
      await this.services.user.recognized();
      reply = await fetch(request.url, request.options);
    } catch (error) {
      // An aborted signal of the caller gives "timeoutError", too.
      const code = request.options.signal?.aborted ? 'timeoutError' : 'networkError';
      throw new RestClientError((error as Error).message, code);
    } finally {
      limit?.clear();
    }
    // 304 is outside the range of `ok`, which is 200 to 299, but isn't a failure.
    if (reply.ok || reply.status === 304) return reply;
    const { message, code } = await this.readErrorDetails({ reply, request, callbacks });
    throw new RestClientError(message, code, reply);
  }

  async readErrorDetails({ reply, request, callbacks }: FailedReply): Promise<{ code: string; message: string }> {
    if (reply.status === 401) callbacks.onUnauthorized?.(reply, request);
    if (reply.status === 403) callbacks.onAccessForbidden?.(reply, request);
    // Reads a copy, because a body can be read only once and the error hands the reply on to the
    // caller.
    const text = await reply.clone().text();
    const sent = parseJson<{ code?: string; message?: string } | null>(text);
    // For example, a 401 with the code "locked" gives "locked", and without a code
    // "sessionExpiredError". The body serves as the message only if it was sent as text.
    return {
      code: sent?.code ?? codes[reply.status] ?? 'serverError',
      message: sent?.message ?? (isText(reply) ? text : reply.statusText),
    };
  }

  /**
   * Later entries win: the caller's headers replace the defaults, and the key header replaces
   * both. Names are compared exactly, so a replacement must use the same capitals as the default.
   */
  #headers({ headers, addPrivateKey }: FetchOptions): Record<string, string> {
    const merged: Headers = {
      'Accept-Language': 'en',
      Accept: JSON_ONLY,
      'Content-Type': JSON_ONLY,
      'Cache-Control': 'no-cache',
      'X-Vemora-Session': stored.sessionCookie.read(),
      ...headers,
      ...(addPrivateKey && keyHeader(this.services.user)),
    };
    return Object.fromEntries(Object.entries(merged).filter((entry): entry is [string, string] => entry[1] != null));
  }
}

/**
 * False if the reply names no type. `fetchApi` then parses it as JSON.
 */
const isText = (reply: Response): boolean => Boolean(reply.headers.get('Content-Type')?.includes('text'));
