/** A failed request of the fetch client. `code` says what to tell the user; the server may send one of its own. */
export class RestClientError extends Error {
  constructor(
    message: string,
    readonly code: string,
    /** none when nobody answered */
    readonly reply?: Response,
  ) {
    super(message);
    this.name = 'RestClientError';
  }
}
