/** Error whose `code` the sign-in page translates into a message for the user. */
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
