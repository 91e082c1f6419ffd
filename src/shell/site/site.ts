/** The service's site: its addresses, and whether it can be reached. */
export interface Site {
  /** scheme and host */
  readonly root: string;
  readonly apiRoot: string;
  isOnLine(): boolean;
  /** Adds what the service needs to know in share mode and in slow tests. */
  prepareUrl(url: string): string;
  apiUrl(path: string): string;
}
