import type { ProviderName, SignInData } from '../user-data';

/** Leaves on the device what the home page reads, and opens it. */
export interface HandOver {
  storeLoginVemoData(data: SignInData, provider: ProviderName, session?: string | null): void;
  /** After the terms were accepted. Nothing happens when they were declined. */
  redirectToHome(): Promise<void>;
  /** what a browser opens after the sign-in */
  getWebLocation(): string;
}
