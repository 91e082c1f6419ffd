import type { PrivateKeyStore } from '../../platform/private-key/private-key-store';
import { stored } from '../../shell/storage/keys';
import { getCurrentParams } from '../page-address';
import { storedHere } from '../stored-keys';
import { isOldLink } from './email-code';

/** Whoever is signed in goes home, unless a link has just brought them to something that only this page has. A site can't
 *  tell: it sees a cookie, which outlives its session. Neither a step back nor a reload may sign anybody out: they may have
 *  signed in in another window. */
export async function leadHome(privateKeys: Pick<PrivateKeyStore, 'read'>): Promise<void> {
  // The browser's own copy may be the page as it was left: still waiting, with the password in its field.
  addEventListener('pageshow', ({ persisted }) => {
    if (persisted) location.reload();
  });
  const [visit] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
  const isNew = !visit || visit.type === 'navigate';
  if (!privateKeys.read() || (isNew && (await isByLink()))) return;
  goHome();
  // Nothing more happens on this page.
  await new Promise(() => {});
}

/** What a link left for this page. Other requests wait for the home page, and that of a mail stays until the browser is closed. */
const ONLY_HERE = /appRequest-(form-id|form-skip|new-registration)=/;

/** Links are opened again after they have done their work, and bookmarks have what the application itself asks for. */
async function isByLink(): Promise<boolean> {
  if (location.pathname !== '/m-login/') return !isOldLink();
  const { noredirect, desktop, startMode, closes, ...asked } = getCurrentParams();
  const { familyInvitationCode, profileActivation, userId } = asked;
  if (familyInvitationCode && familyInvitationCode === storedHere.usedInvitation.read()) return false;
  if (profileActivation && userId === String(stored.vemo.read()?.id)) return false;
  const asksForMore = Object.keys(asked).length > 0;
  if (noredirect) return asksForMore || ONLY_HERE.test(document.cookie);
  // Others write links, too. An old one signs nobody out.
  return asksForMore && (await isSessionOver());
}

/** The service says so. Whoever can't ask it goes home, where the device has their records. */
async function isSessionOver(): Promise<boolean> {
  const request = { cache: 'no-store', signal: AbortSignal.timeout(10_000) } as const;
  const answer = await fetch(`/user-data?tzOffset=${new Date().getTimezoneOffset()}`, request).catch(() => undefined);
  return answer?.status === 401;
}

/** On a phone, the application's start page finds the way. */
function goHome(): void {
  // The mail's link has made the account in another window: after a sign-out nobody is to be asked for its code.
  storedHere.emailVerificationWaiting.remove();
  location.replace(location.pathname.endsWith('.html') ? 'index.html' : `/m/${location.search}`);
}
