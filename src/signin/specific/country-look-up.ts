import { pageValues } from '../page-values';
import type { SignInServices } from '../services';
import { storedHere } from '../stored-keys';

/** Number of requests above which a warning is reported, because each look-up costs money. The look-up service counts
 *  them. */
const MANY_QUESTIONS = 1000;

/** Looks up the country of the visitor's IP address. Callers don't wait for the result, because it is needed only when
 *  the visitor creates an account. */
export async function lookUpCountry({ reports }: Pick<SignInServices, 'reports'>): Promise<void> {
  const { url, apiKey } = pageValues.ipLookup;
  if (!url) return;
  const response = await fetch(`${url}?api-key=${encodeURIComponent(apiKey)}`).catch(() => undefined);
  // The request was blocked, or there is no connection. The country of the last visit is kept.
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
