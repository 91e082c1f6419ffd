import { pageValues } from '../page-values';
import type { SignInServices } from '../services';
import { storedHere } from '../stored-keys';

/** The look-up is paid by the number of questions. */
const MANY_QUESTIONS = 1000;

/** Finds the country of the visitor's internet address, for the account that may be made. Nobody waits for it. */
export async function lookUpCountry({ reports }: Pick<SignInServices, 'reports'>): Promise<void> {
  const { url, apiKey } = pageValues.ipLookup;
  if (!url) return;
  const response = await fetch(`${url}?api-key=${encodeURIComponent(apiKey)}`).catch(() => undefined);
  // Blocked, or without a connection: the country of the last visit stays.
  if (!response) return;
  try {
    if (!response.ok) throw new Error(`${response.status} - ${await response.text()}`);
    const { country_code: country, count } = await response.json();
    if (country) storedHere.initialCountryCode.write(String(country).toLowerCase());
    if (Number(count) > MANY_QUESTIONS) reports.trackError(`Warning: Too many ipdata requests: ${count}`);
  } catch (error) {
    reports.trackError(`ip location error: ${error}`);
  }
}
