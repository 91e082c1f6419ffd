/** A failure that the sign-in page turns into a text by its code. */
export class IdentityError extends Error {
  override readonly name = 'IdentityError';

  constructor(
    readonly code: string,
    message: string,
    options?: ErrorOptions,
  ) {
    super(message, options);
  }
}

export const OFFLINE = 'NetworkingError';

export const offline = (cause: unknown) => new IdentityError(OFFLINE, 'No connection', { cause });

export const codeOf = (error: unknown): string | undefined => (error as { code?: string } | undefined)?.code;
