import { config } from '../../config';
import { noteAnswer } from '../helpers/growing-pause';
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
  /** A record goes as JSON; a form or a file as it is, with its own content type. */
  body?: unknown;
  headers?: Record<string, string>;
  /** sends the user's private key along */
  addPrivateKey?: boolean;
  /** How the reply is read; JSON unless said otherwise. "any" leaves it to the reply's content type. */
  reply?: 'json' | 'text' | 'blob' | 'any';
  /** milliseconds */
  timeout?: number;
  /** Whom of the family it is about: whoever is shown, unless it has waited for its turn since. */
  person?: string;
  /** gives the request up; it then rejects as one without an answer */
  signal?: AbortSignal;
}

/** Bodies that name their content type themselves. */
const OWN_TYPES = [FormData, URLSearchParams, Blob];

export const JSON_TYPE = 'application/json; charset=utf-8';

/** The one road of all requests: headers, time-out, and one text for the user when it fails. */
export class Requests {
  constructor(
    private readonly services: HeaderServices & Pick<ShellServices, 'pageLife' | 'serviceClock' | 'userStart'>,
  ) {
    const { sessionCookie } = config.specialUserData ?? {};
    // The next pages of the tab are not told the session again.
    if (sessionCookie) stored.specialSessionCookie.write(sessionCookie);
  }

  /** Rejects with a `RequestError`. `url` may be a path below the API root or a whole address. */
  async ajax<Reply = unknown>(url: Address, options: RequestOptions = {}): Promise<Reply> {
    const address = isWhole(url) ? url : this.apiUrl(url);
    const ofUser = isOfUser(address, this.services);
    const isRead = (options.method ?? 'GET') === 'GET';
    const { serviceClock, site, user } = this.services;
    const person = options.person ?? (user.id && personShown(this.services));
    // The session may be somebody else's by now. What changes records waits until that is clear; what reads them leaves
    // at once, and only its answer waits.
    if (ofUser && !isRead) await user.recognized();
    // Without it the service would refuse. The first requests leave before there is a start that could wait.
    if (options.addPrivateKey && !user.getUserPrivateKey()) await this.services.userStart.untilKeyIsBack();
    // Meanwhile another member of the family may be shown, to whom the change doesn't belong.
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
        if (ofUser && isRead) await user.recognized();
        return reply;
      } catch (error) {
        // What was only read changes nothing, and by the end of a change's time nothing arrives any more. After a line that
        // broke before, something may. Only doses wait for that: else whoever is on a bad line would read "Saving..." for half
        // a minute each time.
        const settled = Promise.resolve();
        throw error instanceof RequestError ? error : RequestError.of({ status: 0, isTimeout: limit.isOver, settled });
      } finally {
        limit.clear();
      }
    };
    return isRead ? exchange() : this.#tellInTime(exchange(), timeout, options.person);
  }

  getJSON<Reply = unknown>(url: Address, options?: RequestOptions): Promise<Reply> {
    return this.ajax(url, options);
  }

  /** What changes somebody's records names the person. */
  postJSON<Reply = unknown>(
    url: PathOfPerson,
    body: unknown,
    options: RequestOptions & { person: string },
  ): Promise<Reply>;
  postJSON<Reply = unknown>(url: OwnAddress, body?: unknown, options?: RequestOptions): Promise<Reply>;
  postJSON<Reply = unknown>(url: Address, body?: unknown, options?: RequestOptions): Promise<Reply> {
    return this.ajax(url, { ...options, method: 'POST', body });
  }

  /** address of an API path, with the parameters of share mode */
  apiUrl(path: ApiPath): Address {
    return this.services.site.apiUrl(path);
  }

  /** For requests that can't take this road, such as uploads that show their progress. */
  headersFor(url: string, addPrivateKey = false, person?: string): Record<string, string> {
    return requestHeaders(url, this.services, addPrivateKey, person);
  }

  /** A slow service does a change all the same. The user is told in time, but only the service's answer says that nothing
   *  arrives any more; what was done after all is shown then. */
  async #tellInTime<Reply>(exchange: Promise<Reply>, timeout: number, person?: string): Promise<Reply> {
    const slow = Symbol();
    const reply = await Promise.race([exchange, wait(timeout).then(() => slow)]);
    if (reply !== slow) return reply as Reply;
    const { pageLife } = this.services;
    const answered = exchange.then(
      // The dates tell a change from a question, which screens may ask again at each news. Those of the family have none.
      () => void (person ? pageLife.catchUp() : pageLife.onConnected()),
      // A gateway's 502 or 504 says nothing of the service's work.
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

/** The API never answers with a page: what says so was neither deleted nor is it a picture. */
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

/** A large one may take long on a slow line: it is given up only when nothing arrives any more. */
async function readFile({ body, headers }: Response, limit: TimeLimit): Promise<Blob> {
  const parts: BlobPart[] = [];
  for (const reader = body?.getReader(); reader; limit.restart()) {
    const { done, value } = await reader.read();
    if (done) break;
    parts.push(value);
  }
  return new Blob(parts, { type: headers.get('Content-Type') ?? '' });
}
