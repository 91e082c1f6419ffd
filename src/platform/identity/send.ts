import { IdentityError, offline } from './identity-error';

export interface Answer {
  response: Response;
  text: string;
}

/** `fetch` that reads the whole answer and fails without a connection the way the sign-in page knows it. */
export async function send(request: Request): Promise<Answer> {
  try {
    const response = await fetch(request);
    return { response, text: await response.text() };
  } catch (error) {
    throw offline(error);
  }
}

/** The request of one operation of the hosted identity service. */
export const operation = (name: string, body: object, version = '1.1'): RequestInit => ({
  method: 'POST',
  headers: { 'Content-Type': `application/x-amz-json-${version}`, 'X-Amz-Target': name },
  body: JSON.stringify(body),
  cache: 'no-store',
  signal: AbortSignal.timeout(30_000),
});

/** Refusals carry the service's own code. */
export async function answerOf<Reply>(request: Request): Promise<Reply> {
  const { response, text } = await send(request);
  const reply = parse<Reply & { __type: string; message: string }>(text);
  if (response.ok) return reply;
  throw new IdentityError(reply.__type.split('#').at(-1)!, reply.message);
}

/** Answers hold secrets, and the parser's own error would quote them in a report. */
export function parse<Reply>(text: string): Reply {
  try {
    return JSON.parse(text);
  } catch {
    throw new Error(`Unreadable answer of ${text.length} characters`);
  }
}
