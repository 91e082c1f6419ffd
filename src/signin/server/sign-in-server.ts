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

/** Requests to our own service. Failures are those of `sign-in-error.ts`; without an answer it is "NetworkingError". */
export class SignInServer {
  /** scheme and host */
  readonly url = findSiteRoot(stored.vemoraUrl.read(), location);

  get apiRoot(): ApiRoot {
    return `${this.url}/api/v1/`;
  }

  /** `path` below the API root, with every value in it made by `codeSegment`. The reply is read as JSON. */
  async sendRequest<Reply = unknown>(path: ApiPath, verb = 'GET', body?: unknown): Promise<Reply> {
    const session = stored.sessionCookie.read();
    const answer = await this.ask(`${this.apiRoot}${path}`, {
      method: verb,
      headers: { 'Content-Type': JSON_TYPE, ...(session && { 'X-Vemora-Session': session }) },
      body: body === undefined ? undefined : JSON.stringify(body),
    });
    return readJson<Reply>(answer, 'login');
  }

  /** A form below the API root, which knows no session. */
  postForm(path: ApiPath, fields: Record<string, string>): Promise<Answer> {
    return this.ask(`${this.apiRoot}${path}`, { method: 'POST', body: new URLSearchParams(fields) });
  }

  /** Asks for a new session. */
  exchange(path: string, init: RequestInit): Promise<Answer> {
    const headers = { 'X-Vemora-Authenticate': 'true', 'X-Vemora-Version': config.vemoraBuildVersion };
    return this.ask(`${this.url}${path}`, { ...init, headers: { ...headers, ...(init.headers as object) } });
  }

  /** Signs out whoever has just signed in here. */
  async endSession(): Promise<void> {
    const session = stored.sessionCookie.read();
    stored.sessionCookie.remove();
    await this.ask(`${this.url}/m-logout`, { headers: session ? { 'X-Vemora-Session': session } : {} });
  }

  ask(address: Address, init: RequestInit): Promise<Answer> {
    // The API answers itself: a redirect would take session and passwords along.
    const redirect = address.startsWith(this.apiRoot) ? 'error' : 'follow';
    return send(new Request(address, { cache: 'no-store', redirect, signal: AbortSignal.timeout(PATIENCE), ...init }));
  }
}

/** `name` begins the text of a failure. Some successes are empty. */
export function readJson<Reply>(answer: Answer, name: string): Reply {
  const { response, text } = answer;
  const reply = parseJson<Reply>(text);
  if (!response.ok || (reply === undefined && text !== '')) throw replyError(answer, name);
  return reply as Reply;
}

/** Successes hold keys and sessions: they are never quoted. */
export function replyError({ response: { ok, status, statusText }, text }: Answer, name: string): ReplyError {
  const responseText = ok ? '' : text;
  const message = `${name} response error: ${statusText} error, ${status} - ${responseText}`;
  return new ReplyError(message, { status, responseText });
}

/** What a sign-in answers, with the new session taken out. */
export function readExchange<Reply extends { sessionCookie?: string }>(answer: Answer, name: string): Exchange<Reply> {
  const { sessionCookie, ...data } = readJson<Reply>(answer, name);
  return { data: data as Reply, session: answer.response.headers.get('X-Vemora-Session') ?? sessionCookie ?? null };
}

/** A code that came with a link as one part of a path: it can't lead to another address. */
export const codeSegment = (code: string): string => encodeURIComponent(noStep(code));
