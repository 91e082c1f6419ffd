/** Tells the service and the page analytics what happened. Never throws, never carries a secret. */
export interface SignInReports {
  trackError(error: unknown): void;
  /** with what is known of the sign-in */
  trackLoginError(error: unknown): void;
  trackLoginEvent(category: string, action?: string, label?: string, value?: unknown): void;
}
