import { STORED_UNDER } from '../../platform/private-key/private-key-store';
import { stored } from '../../shell/storage/keys';
import { getCurrentParams } from '../page-address';
import { storedHere } from '../stored-keys';
import { isOldLink } from './email-code';

/** Whoever is signed in goes home, unless they were just sent here to sign in. A site can't tell: it sees a cookie, which
 *  outlives its session. Neither a step back nor a reload may sign anybody out: they may have signed in in another window. */
export async function leadHome(): Promise<void> {
  // The browser's own copy may be the page as it was left: still waiting, with the password in its field.
  addEventListener('pageshow', ({ persisted }) => {
    if (!persisted) return;
    if (isSignedIn()) goHome();
    else location.reload();
  });
  const [visit] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
  const isNew = !visit || visit.type === 'navigate';
  if ((isNew && isSent()) || !isSignedIn()) return;
  goHome();
  // Nothing more happens on this page.
  await new Promise(() => {});
}

/** By the application, or by a link to something that only this page has. Bookmarks may have the same address, and links
 *  are opened again after they have done their work. */
function isSent(): boolean {
  if (stored.isKeyGone.read()) return true;
  if (location.pathname !== '/m-login/') return !isOldLink();
  const { noredirect, desktop, startMode, ...asked } = getCurrentParams();
  const { familyInvitationCode, profileActivation, userId } = asked;
  if (familyInvitationCode && familyInvitationCode === storedHere.usedInvitation.read()) return false;
  if (profileActivation && userId === String(stored.vemo.read()?.id)) return false;
  return Boolean(noredirect) && (Object.keys(asked).length > 0 || document.cookie.includes('appRequest-'));
}

const isSignedIn = () => localStorage.getItem(STORED_UNDER) !== null;

/** On a phone, the application's start page finds the way. */
function goHome(): void {
  // The mail's link has made the account in another window: after a sign-out nobody is to be asked for its code.
  storedHere.emailVerificationWaiting.remove();
  location.replace(location.pathname.endsWith('.html') ? 'index.html' : `/m/${location.search}`);
}
