import { config } from '../../config';
import { type Answer, send } from '../../platform/identity/send';
import type { Address, ApiPath, ApiRoot } from '../../shell/requests/operations';
import { noStep } from '../../shell/requests/rest-path';
import { findSiteRoot } from '../../shell/site/site-root';
import { stored } from '../../shell/storage/keys';
import { parseJson } from '../../shell/storage/stored-value';
import { ReplyError } from '../sign-in-error';

export interface Exchange<Reply> {
  data: Reply;
  /** token of the new session */
  session: string | null;
}

const JSON_TYPE = 'application/json';
const PATIENCE = 30_000;

/** Client of our own service. Rejects with the errors of `sign-in-error.ts`. If there was no response, the error has
 *  the code "NetworkingError". */
export class SignInServer {
  /** scheme and host of the service */
  readonly url = findSiteRoot(stored.vemoraUrl.read(), location);

  get apiRoot(): ApiRoot {
    return `${this.url}/api/v1/`;
  }

  /** Sends a request and resolves with the JSON of the response. `path` is relative to the API's root. Values in `path`
   *  must be encoded by `codeSegment`. */
  async sendRequest<Reply = unknown>(path: ApiPath, verb = 'GET', body?: unknown): Promise<Reply> {
    const session = stored.sessionCookie.read();
    const answer = await this.ask(`${this.apiRoot}${path}`, {
      method: verb,
      headers: { 'Content-Type': JSON_TYPE, ...(session && { 'X-Vemora-Session': session }) },
      body: body === undefined ? undefined : JSON.stringify(body),
    });
    return readJson<Reply>(answer, 'login');
  }

  /** Sends a form to the API, without the session. */
  postForm(path: ApiPath, fields: Record<string, string>): Promise<Answer> {
    return this.ask(`${this.apiRoot}${path}`, { method: 'POST', body: new URLSearchParams(fields) });
  }

  /** Sends a request whose response contains a new session. */
  exchange(path: string, init: RequestInit): Promise<Answer> {
    const headers = { 'X-Vemora-Authenticate': 'true', 'X-Vemora-Version': config.vemoraBuildVersion };
    return this.ask(`${this.url}${path}`, { ...init, headers: { ...headers, ...(init.headers as object) } });
  }

  /** Signs out the user who has just signed in here. */
  async endSession(): Promise<void> {
    const session = stored.sessionCookie.read();
    stored.sessionCookie.remove();
    await this.ask(`${this.url}/m-logout`, { headers: session ? { 'X-Vemora-Session': session } : {} });
  }

  ask(address: Address, init: RequestInit): Promise<Answer> {
    // The API itself never redirects. Redirects are refused, because they would send the session and passwords to
    // another address.
    const redirect = address.startsWith(this.apiRoot) ? 'error' : 'follow';
    return send(new Request(address, { cache: 'no-store', redirect, signal: AbortSignal.timeout(PATIENCE), ...init }));
  }
}

/** Parses the JSON of a response. Throws if the response isn't successful, or if its text isn't valid JSON. Returns
 *  undefined if a successful response is empty. */
export function readJson<Reply>(answer: Answer, name: string): Reply {
  const { response, text } = answer;
  const reply = parseJson<Reply>(text);
  if (!response.ok || (reply === undefined && text !== '')) throw replyError(answer, name);
  return reply as Reply;
}

export function replyError({ response: { ok, status, statusText }, text }: Answer, name: string): ReplyError {
  // A successful response comes here if it can't be parsed. It may contain keys and the session, which must not get
  // into error reports, so its text is left out.
  const responseText = ok ? '' : text;
  const message = `${name} response error: ${statusText} error, ${status} - ${responseText}`;
  return new ReplyError(message, { status, responseText });
}

/** Parses the answer to a sign-in, and separates the token of the new session from the user data. */
export function readExchange<Reply extends { sessionCookie?: string }>(answer: Answer, name: string): Exchange<Reply> {
  const { sessionCookie, ...data } = readJson<Reply>(answer, name);
  return { data: data as Reply, session: answer.response.headers.get('X-Vemora-Session') ?? sessionCookie ?? null };
}

/** Encodes a code from a link as one segment of a path. Throws for "." and "..", which would lead the request to
 *  another address. */
export const codeSegment = (code: string): string => encodeURIComponent(noStep(code));
