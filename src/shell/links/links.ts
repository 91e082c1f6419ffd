/** Opens addresses outside the application. Script and data addresses are refused. */
export interface Links {
  openLink(address: string, target?: string): void;
  /** takes addresses without a scheme */
  openLinkSafe(address: string): void;
}

/** Runs once with the request's token, after the application started or when the link arrives. */
export type AppRequestHandler = (token: string) => void | Promise<void>;

/** Requests that a link or the site hands to the application, each handled by the feature that owns it. */
export interface AppRequests {
  register(name: string, handler: AppRequestHandler): void;
}
