/** Error that ends a request with a status code. The application shows the text of a 400 to the user as it is. */
export class Refusal extends Error {
  constructor(
    readonly statusCode: number,
    message = '',
  ) {
    super(message);
  }
}
