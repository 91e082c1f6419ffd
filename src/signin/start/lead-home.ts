import type { PrivateKeyStore } from '../../platform/private-key/private-key-store';
import { stored } from '../../shell/storage/keys';
import { getCurrentParams } from '../page-address';
import { storedHere } from '../stored-keys';
import { isOldLink } from './email-code';

/** Opens the home page if the user is already signed in, unless a link asks for something that only this page has.
 *  After a reload or a step back, the link no longer counts, because the user may have signed in in another window by
 *  then. The server can't redirect instead, because it sees only a cookie, which lasts longer than the session. */
export async function leadHome(privateKeys: Pick<PrivateKeyStore, 'read'>): Promise<void> {
  // The browser may restore this page from its cache, with the password still in its field and the form still busy. So
  // the page is loaded again.
  addEventListener('pageshow', ({ persisted }) => {
    if (persisted) location.reload();
  });
  const [visit] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
  const isNew = !visit || visit.type === 'navigate';
  if (!privateKeys.read() || (isNew && (await isByLink()))) return;
  goHome();
  // Stays pending, because the browser is leaving this page.
  await new Promise(() => {});
}

/** Matches cookies that contain a request for the sign-in page. */
const ONLY_HERE = /appRequest-(form-id|form-skip|new-registration)=/;

/** Returns whether a link asks for something that only the sign-in page has. Links that were already used don't count.
 *  Parameters that the application itself adds to the address don't count either, because they may come from a
 *  bookmark. */
async function isByLink(): Promise<boolean> {
  if (location.pathname !== '/m-login/') return !isOldLink();
  const { noredirect, desktop, startMode, closes, ...asked } = getCurrentParams();
  const { familyInvitationCode, profileActivation, userId } = asked;
  if (familyInvitationCode && familyInvitationCode === storedHere.usedInvitation.read()) return false;
  if (profileActivation && userId === String(stored.vemo.read()?.id)) return false;
  const asksForMore = Object.keys(asked).length > 0;
  if (noredirect) return asksForMore || ONLY_HERE.test(document.cookie);
  // With a link without `noredirect`, the user needs this page only if the session is over.
  return asksForMore && (await isSessionOver());
}

/** Resolves with whether the session is over. If the service can't be reached, resolves with false. The home page then
 *  shows the records that are stored on the device. */
async function isSessionOver(): Promise<boolean> {
  const request = { cache: 'no-store', signal: AbortSignal.timeout(10_000) } as const;
  const answer = await fetch(`/user-data?tzOffset=${new Date().getTimezoneOffset()}`, request).catch(() => undefined);
  return answer?.status === 401;
}

/** Opens the home page. On a phone this is the application's start page, which decides where to go. */
function goHome(): void {
  // This page may still wait for the code in an e-mail, although the link in that e-mail has created the account in
  // another window. The code is no longer needed, so the page must not ask for it after the next sign-out.
  storedHere.emailVerificationWaiting.remove();
  location.replace(location.pathname.endsWith('.html') ? 'index.html' : `/m/${location.search}`);
}
