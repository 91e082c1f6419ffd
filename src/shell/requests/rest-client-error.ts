/** Error of a failed request of the `FetchClient`. `code` selects the text for the user. The server may send its own
 *  code. */
export class RestClientError extends Error {
  constructor(
    message: string,
    readonly code: string,
    /** undefined if there was no reply */
    readonly reply?: Response,
  ) {
    super(message);
    this.name = 'RestClientError';
  }
}
