import type { PrivateKeyStore } from '../../platform/private-key/private-key-store';
import { stored } from '../../shell/storage/keys';
import { getCurrentParams } from '../page-address';
import { storedHere } from '../stored-keys';
import { isOldLink } from './email-code';

/** Opens the home page for a signed-in user, unless a link asks for something that only this page has. */
export async function leadHome(privateKeys: Pick<PrivateKeyStore, 'read'>): Promise<void> {
  // The browser may restore this page from its cache, with the password still in its field and the form still busy. So
  // the page is loaded again.
  addEventListener('pageshow', ({ persisted }) => {
    if (persisted) location.reload();
  });
  const [visit] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
  // This page signs out everybody who stays on it. So a signed-in user is sent to the home page, unless they have just
  // opened a link that only this page can handle. After a reload or a step back, the link doesn't count any more,
  // because the user has signed in since they opened it, perhaps in another window.
  const isNew = !visit || visit.type === 'navigate';
  if (!privateKeys.read() || (isNew && (await isByLink()))) return;
  goHome();
  // Stays pending, because the browser is leaving this page.
  await new Promise(() => {});
}

/** Finds the cookies that the service sets when somebody opens a link to a form or to a new registration. Only this
 *  page can show the form or the registration, so a signed-in user must not be sent on to the home page. */
const ONLY_HERE = /appRequest-(form-id|form-skip|new-registration)=/;

/** Resolves with true if a signed-in user still needs this page, for example to accept an invitation. */
async function isByLink(): Promise<boolean> {
  if (location.pathname !== '/m-login/') return !isOldLink();
  // Keeps `noredirect`, `desktop`, `startMode` and `closes` out of `asked`, because the application itself adds them.
  const { noredirect, desktop, startMode, closes, ...asked } = getCurrentParams();
  const { familyInvitationCode, profileActivation, userId } = asked;
  if (familyInvitationCode && familyInvitationCode === storedHere.usedInvitation.read()) return false;
  if (profileActivation && userId === String(stored.vemo.read()?.id)) return false;
  const asksForMore = Object.keys(asked).length > 0;
  if (noredirect) return asksForMore || ONLY_HERE.test(document.cookie);
  // The patient needs this page only if their session is over. With a valid session they are led home, because this
  // page would sign them out.
  return asksForMore && (await isSessionOver());
}

/** Resolves with false if the service can't be reached, because the home page also works offline. */
async function isSessionOver(): Promise<boolean> {
  const request = { cache: 'no-store', signal: AbortSignal.timeout(10_000) } as const;
  const answer = await fetch(`/user-data?tzOffset=${new Date().getTimezoneOffset()}`, request).catch(() => undefined);
  return answer?.status === 401;
}

/** Opens the home page. In the phone's application, whose pages end with `.html`, opens `index.html` instead. That page
 *  decides where to go. */
function goHome(): void {
  // The user is signed in, so this page must no longer ask for a code from an e-mail.
  storedHere.emailVerificationWaiting.remove();
  location.replace(location.pathname.endsWith('.html') ? 'index.html' : `/m/${location.search}`);
}
