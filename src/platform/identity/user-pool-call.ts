import { codeOf, IdentityError, offline } from './identity-error';
import type { SignInPage } from './identity-page';

interface Callbacks<Reply> {
  onSuccess(reply: Reply): void;
  onFailure(error: unknown): void;
}

/** Time-out in milliseconds for one call. Without it, the client would wait for minutes. */
const PATIENCE = 30_000;

/** Adapter for the user pool's client: turns a call with callbacks into a promise with a time-out. */
export async function poolCall<Reply>(start: (callbacks: Callbacks<Reply>) => void): Promise<Reply> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const call = new Promise<Reply>((resolve, reject) => {
    timer = setTimeout(() => reject(offline('No answer')), PATIENCE);
    start({ onSuccess: resolve, onFailure: (error) => reject(ownError(error)) });
  });
  return call.finally(() => clearTimeout(timer));
}

/** Variant of `poolCall` for functions that take one callback for both result and error. */
export function poolResult<Reply>(start: (done: (error?: unknown, reply?: Reply) => void) => void): Promise<Reply> {
  return poolCall(({ onSuccess, onFailure }) => {
    start((error, reply) => (error ? onFailure(error) : onSuccess(reply as Reply)));
  });
}

const ownError = (error: unknown) => (codeOf(error) === 'NetworkError' ? offline(error) : error);

/** Reports an error of `call`. `texts`: for some error codes, the name of the message to reject with. */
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
