export interface RequestOptions {
  method?: 'GET' | 'POST' | 'PUT' | 'DELETE';
  body?: unknown;
  headers?: Record<string, string>;
  /** sends the user's private key along */
  addPrivateKey?: boolean;
  /** how the reply is read; JSON unless said otherwise */
  reply?: 'json' | 'text' | 'blob';
  timeout?: number;
}

/** The one road of all requests: headers, time-out, and one text for the user when it fails. */
export interface Requests {
  /** Rejects with a `RequestError`. `url` may be a path below the API root or a whole address. */
  ajax<Reply = unknown>(url: string, options?: RequestOptions): Promise<Reply>;
  getJSON<Reply = unknown>(url: string, options?: RequestOptions): Promise<Reply>;
  postJSON<Reply = unknown>(url: string, body?: unknown, options?: RequestOptions): Promise<Reply>;
  /** address of an API path, with the parameters of share mode */
  apiUrl(path: string): string;
}

/** A failed request. Its text can be shown as it is. */
export class RequestError extends Error {
  constructor(
    /** localized */
    message: string,
    /** 0 without an answer */
    readonly status: number,
    readonly replyText = '',
  ) {
    super(message);
    this.name = 'RequestError';
  }

  override toString(): string {
    return this.message;
  }
}
