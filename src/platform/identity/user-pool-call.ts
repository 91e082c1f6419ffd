import { codeOf, IdentityError, offline } from './identity-error';
import type { SignInPage } from './identity-page';

interface Callbacks<Reply> {
  onSuccess(reply: Reply): void;
  onFailure(error: unknown): void;
}

/** Milliseconds. The client itself would wait for minutes. */
const PATIENCE = 30_000;

/** Makes a promise of a call of the user pool's client. */
export async function poolCall<Reply>(start: (callbacks: Callbacks<Reply>) => void): Promise<Reply> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const call = new Promise<Reply>((resolve, reject) => {
    timer = setTimeout(() => reject(offline('No answer')), PATIENCE);
    start({ onSuccess: resolve, onFailure: (error) => reject(ownError(error)) });
  });
  return call.finally(() => clearTimeout(timer));
}

/** The same for calls that take one function for both outcomes. */
export function poolResult<Reply>(start: (done: (error?: unknown, reply?: Reply) => void) => void): Promise<Reply> {
  return poolCall(({ onSuccess, onFailure }) => {
    start((error, reply) => (error ? onFailure(error) : onSuccess(reply as Reply)));
  });
}

const ownError = (error: unknown) => (codeOf(error) === 'NetworkError' ? offline(error) : error);

/** Reports a refusal. `texts` names, by code, the text for those that the user can mend. */
export async function reported<Reply>(
  page: SignInPage,
  call: Promise<Reply>,
  texts: Record<string, keyof SignInPage['texts']> = {},
): Promise<Reply> {
  try {
    return await call;
  } catch (error) {
    page.trackError(error);
    const text = texts[codeOf(error) ?? ''];
    throw text ? new IdentityError('vemora_login_error', page.texts[text]) : error;
  }
}
