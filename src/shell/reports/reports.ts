/** Tells the server and the page analytics what happened. Never throws, never carries a secret. */
export interface Reports {
  trackError(error: unknown): void;
  trackEvent(category: string, action: string, label?: string, value?: unknown): void;
}
