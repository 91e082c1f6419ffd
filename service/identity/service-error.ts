/** Error that the client recognises by its code. */
export class ServiceError extends Error {
  constructor(
    readonly code: string,
    message = code,
  ) {
    super(message);
  }
}
