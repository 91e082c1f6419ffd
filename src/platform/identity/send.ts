import { IdentityError, offline } from './identity-error';

export interface Answer {
  response: Response;
  text: string;
}

/** Sends a request and reads the whole response. Without a connection, rejects with an error for which the sign-in page
 *  has a text. */
export async function send(request: Request): Promise<Answer> {
  try {
    const response = await fetch(request);
    return { response, text: await response.text() };
  } catch (error) {
    throw offline(error);
  }
}

/** Returns the request options for one operation of the hosted identity service. */
export const operation = (name: string, body: object, version = '1.1'): RequestInit => ({
  method: 'POST',
  headers: { 'Content-Type': `application/x-amz-json-${version}`, 'X-Amz-Target': name },
  body: JSON.stringify(body),
  cache: 'no-store',
  signal: AbortSignal.timeout(30_000),
});

/** Sends a request and resolves with the parsed response. If the service refuses the request, rejects with an error
 *  that has the service's own code. */
export async function answerOf<Reply>(request: Request): Promise<Reply> {
  const { response, text } = await send(request);
  const reply = parse<Reply & { __type: string; message: string }>(text);
  if (response.ok) return reply;
  throw new IdentityError(reply.__type.split('#').at(-1)!, reply.message);
}

/** Parses a response. The error of `JSON.parse` is replaced, because it quotes the response, and secrets in that text
 *  would get into error reports. */
export function parse<Reply>(text: string): Reply {
  try {
    return JSON.parse(text);
  } catch {
    throw new Error(`Unreadable answer of ${text.length} characters`);
  }
}
