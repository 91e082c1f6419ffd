import { config } from '../../config';
import { noteAnswer } from '../helpers/backoff';
import { wait } from '../helpers/wait';
import type { ShellServices } from '../services';
import { stored } from '../storage/keys';
import { personShown } from '../storage/person-shown';
import { fetchFirst } from './first-answers';
import type { Address, ApiPath, OwnAddress, PathOfPerson, WholeAddress } from './operations';
import { isPage, isRefused, LATEST_ARRIVAL, RequestError } from './request-error';
import { type HeaderServices, isOfUser, isOwnSite, redirectOf, requestHeaders } from './request-headers';
import { REQUEST_TIMEOUT, TimeLimit } from './time-limit';

export interface RequestOptions {
  method?: 'GET' | 'POST' | 'PUT' | 'DELETE';
  /** Objects are sent as JSON. Forms and files are sent unchanged, with their own content type. */
  body?: unknown;
  headers?: Record<string, string>;
  /** true: sends the user's private key */
  addPrivateKey?: boolean;
  /** How the reply is read, by default as JSON. "any" depends on the reply's content type. */
  reply?: 'json' | 'text' | 'blob' | 'any';
  /** time-out in milliseconds */
  timeout?: number;
  /** Id of the family member whom the request is about. By default, this is the member who is shown when `ajax` is
   *  called. Set it if the caller has waited for something before the request, because the user may have switched to
   *  another member in the meantime. */
  person?: string;
  /** aborts the request, which then rejects as if there was no reply */
  signal?: AbortSignal;
}

/** Types of bodies that set their content type themselves. */
const OWN_TYPES = [FormData, URLSearchParams, Blob];

export const JSON_TYPE = 'application/json; charset=utf-8';

/** Sends requests. Adds headers and a time-out, and rejects with an error whose text is for the user. */
export class Requests {
  constructor(
    private readonly services: HeaderServices & Pick<ShellServices, 'pageLife' | 'serviceClock' | 'userStart'>,
  ) {
    const { sessionCookie } = config.specialUserData ?? {};
    // On a visit to somebody else's records, the site gives the session only to the first page. So it is stored for the
    // next pages of this browser tab.
    if (sessionCookie) stored.specialSessionCookie.write(sessionCookie);
  }

  /** Sends a request. `url` is a path below the API root or a full address. Rejects with a `RequestError`. */
  async ajax<Reply = unknown>(url: Address, options: RequestOptions = {}): Promise<Reply> {
    const address = isWhole(url) ? url : this.apiUrl(url);
    const ofUser = isOfUser(address, this.services);
    const isRead = (options.method ?? 'GET') === 'GET';
    const { serviceClock, site, user } = this.services;
    const person = options.person ?? (user.id && personShown(this.services));
    // Another user may have signed in in another window, so a change waits for this check.
    if (ofUser && !isRead) await user.recognized();
    if (options.addPrivateKey && !user.getUserPrivateKey()) await this.services.userStart.untilKeyIsBack();
    // Uses the `person` from above, because another family member may be shown after these waits.
    const request = this.#prepare(address, options, person);
    const { timeout = REQUEST_TIMEOUT } = options;
    const limit = new TimeLimit(isRead ? timeout : timeout + LATEST_ARRIVAL, options.signal);
    const exchange = async () => {
      try {
        const response = await fetchFirst(address, { ...request, signal: limit.signal });
        if (!response.ok) throw RequestError.of({ status: response.status, replyText: await response.text() });
        const reply = (await read(response, limit, options.reply, ofUser)) as Reply;
        if (isOwnSite(new URL(address, location.href), site)) {
          serviceClock.hear(response);
          noteAnswer(!isRead);
        }
        // The reply to a read is returned only when it is certain that no other user has signed in. The check for this
        // has usually been running since the page was opened. The code waits for its result only here and not before
        // the request, so that the check and the request run at the same time and the screen opens sooner.
        if (ofUser && isRead) await user.recognized();
        return reply;
      } catch (error) {
        // `settled` tells the next change when it may be sent. It is already resolved here, so the next change doesn't
        // wait. After a read there is nothing to wait for, because a read stores nothing. After a lost connection,
        // waiting would only show "Saving..." for half a minute.
        const settled = Promise.resolve();
        throw error instanceof RequestError ? error : RequestError.of({ status: 0, isTimeout: limit.isOver, settled });
      } finally {
        limit.clear();
      }
    };
    // If a change takes too long, `#tellInTime` reports it, before the `catch` above does. Its `settled` resolves
    // later, because the service may still be storing the data.
    return isRead ? exchange() : this.#tellInTime(exchange(), timeout, options.person);
  }

  getJSON<Reply = unknown>(url: Address, options?: RequestOptions): Promise<Reply> {
    return this.ajax(url, options);
  }

  /** Sends a POST request. Operations that change a person's records need `person`. */
  postJSON<Reply = unknown>(
    url: PathOfPerson,
    body: unknown,
    options: RequestOptions & { person: string },
  ): Promise<Reply>;
  postJSON<Reply = unknown>(url: OwnAddress, body?: unknown, options?: RequestOptions): Promise<Reply>;
  postJSON<Reply = unknown>(url: Address, body?: unknown, options?: RequestOptions): Promise<Reply> {
    return this.ajax(url, { ...options, method: 'POST', body });
  }

  /** Returns the address of an API path. If the page shows records that another person has shared, the parameters that
   *  identify them are added. */
  apiUrl(path: ApiPath): Address {
    return this.services.site.apiUrl(path);
  }

  /** Returns the headers for requests that aren't sent by this class, such as uploads with progress. */
  headersFor(url: string, addPrivateKey = false, person?: string): Record<string, string> {
    return requestHeaders(url, this.services, addPrivateKey, person);
  }

  /** Rejects after `timeout`, but doesn't abort the request, because its late reply still updates the screens. `person`
   *  is missing if the request isn't about a person's records, for example for a search. */
  async #tellInTime<Reply>(exchange: Promise<Reply>, timeout: number, person?: string): Promise<Reply> {
    const slow = Symbol();
    const reply = await Promise.race([exchange, wait(timeout).then(() => slow)]);
    if (reply !== slow) return reply as Reply;
    const { pageLife } = this.services;
    // `settled`, below, tells the caller when a change that has timed out can't take effect any more.
    const answered = exchange.then(
      // The late reply has arrived, so the screens may be outdated. After a request about a person's records, `catchUp`
      // reloads the screens. A request without `person` is a search. After it, `catchUp` would send the same slow search
      // again, which would time out again, and so on. So `onConnected` is called then: it reloads the screens only if
      // the user's data has changed or the connection was lost.
      () => void (person ? pageLife.catchUp() : pageLife.onConnected()),
      // If the service refused the request, the change certainly won't take effect, so the promise resolves. After any
      // other error, the change may still arrive at the service. The promise then stays open, so that `settled`
      // resolves only after `LATEST_ARRIVAL`.
      (error) => (isRefused(error) ? undefined : new Promise(() => {})),
    );
    const settled = Promise.race([answered, wait(LATEST_ARRIVAL)]);
    throw RequestError.of({ status: 0, isTimeout: true, settled });
  }

  #prepare(
    address: string,
    { method = 'GET', body, headers, addPrivateKey }: RequestOptions,
    person?: string,
  ): RequestInit {
    const isJson = body !== undefined && !OWN_TYPES.some((type) => body instanceof type);
    return {
      method,
      body: isJson ? JSON.stringify(body) : (body as BodyInit | undefined),
      headers: {
        ...(isJson && { 'Content-Type': JSON_TYPE }),
        ...headers,
        ...requestHeaders(address, this.services, addPrivateKey, person),
      },
      cache: 'no-store',
      redirect: redirectOf(address, this.services),
    };
  }
}

const isWhole = (url: Address): url is WholeAddress => /^(\/|[a-z][a-z\d+.-]*:)/i.test(url);

/** Resolves with the content of a response. Rejects if an HTML page came in place of the API's reply, unless `kind` is
 *  "any". */
async function read(
  response: Response,
  limit: TimeLimit,
  kind: RequestOptions['reply'] = 'json',
  ofApi = false,
): Promise<unknown> {
  const type = response.headers.get('Content-Type');
  if (kind === 'blob' && !(ofApi && type?.includes('text/html'))) return readFile(response, limit);
  const replyText = await response.text();
  if (kind === 'blob' || (kind === 'text' && ofApi && isPage(replyText)))
    throw RequestError.of({ status: response.status, replyText });
  const isText = type?.includes('text');
  if (kind === 'text' || (kind === 'any' && isText)) return replyText;
  if (response.status === 204) return;
  try {
    return JSON.parse(replyText);
  } catch {
    throw RequestError.of({ status: response.status, replyText });
  }
}

/** Reads a file in parts. Each part restarts the time-out, because a large file takes long on a slow connection. */
async function readFile({ body, headers }: Response, limit: TimeLimit): Promise<Blob> {
  const parts: BlobPart[] = [];
  for (const reader = body?.getReader(); reader; limit.restart()) {
    const { done, value } = await reader.read();
    if (done) break;
    parts.push(value);
  }
  return new Blob(parts, { type: headers.get('Content-Type') ?? '' });
}
