/** Requests to our own service. Failures are those of `sign-in-error.ts`. */
export interface SignInServer {
  /** scheme and host */
  readonly url: string;
  /** `path` below the API root, with every value in it encoded by `segment`; the reply is read as JSON. */
  sendRequest<Reply = unknown>(path: string, verb?: string, body?: unknown): Promise<Reply>;
}
