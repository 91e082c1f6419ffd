import type { PrivateKeyStore } from '../../platform/private-key/private-key-store';
import { stored } from '../../shell/storage/keys';
import { getCurrentParams } from '../page-address';
import { storedHere } from '../stored-keys';
import { isOldLink } from './email-code';

/** Opens the home page for a user who is already signed in, unless a link asks for something that only the sign-in
 *  page has. The site can't decide that, because it sees only a cookie, which outlives the session. Going back to
 *  this page or reloading it must not sign out a user who has signed in in another window. */
export async function leadHome(privateKeys: Pick<PrivateKeyStore, 'read'>): Promise<void> {
  // The browser may restore this page from its cache as it was left: still waiting, with the password in its field.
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

/** Matches cookies with requests that only the sign-in page can handle. Requests for the home page don't count. The
 *  cookie of an e-mail doesn't count either, because it stays until the browser is closed. */
const ONLY_HERE = /appRequest-(form-id|form-skip|new-registration)=/;

/** Returns whether a link asks for something that only the sign-in page has. Links that were already used don't
 *  count. Parameters that the application itself adds don't count either, because bookmarks contain them. */
async function isByLink(): Promise<boolean> {
  if (location.pathname !== '/m-login/') return !isOldLink();
  const { noredirect, desktop, startMode, closes, ...asked } = getCurrentParams();
  const { familyInvitationCode, profileActivation, userId } = asked;
  if (familyInvitationCode && familyInvitationCode === storedHere.usedInvitation.read()) return false;
  if (profileActivation && userId === String(stored.vemo.read()?.id)) return false;
  const asksForMore = Object.keys(asked).length > 0;
  if (noredirect) return asksForMore || ONLY_HERE.test(document.cookie);
  // Links from elsewhere count only if the session is over, because an old one must not sign anybody out.
  return asksForMore && (await isSessionOver());
}

/** Asks the service whether the session is over. Without an answer this is false, and the home page shows the records
 *  on the device. */
async function isSessionOver(): Promise<boolean> {
  const request = { cache: 'no-store', signal: AbortSignal.timeout(10_000) } as const;
  const answer = await fetch(`/user-data?tzOffset=${new Date().getTimezoneOffset()}`, request).catch(() => undefined);
  return answer?.status === 401;
}

/** Opens the home page. On a phone this is the application's start page, which decides where to go. */
function goHome(): void {
  // The link in an e-mail has created the account in another window. So nobody must be asked for the code in that
  // e-mail after a sign-out.
  storedHere.emailVerificationWaiting.remove();
  location.replace(location.pathname.endsWith('.html') ? 'index.html' : `/m/${location.search}`);
}
