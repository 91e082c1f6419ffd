import { STORED_UNDER } from '../../platform/private-key/private-key-store';

/** A step back from the home page shows the browser's own copy of the sign-in page. Nobody asks the site, which would send
 *  a signed-in user home. One step too far must not sign anybody out. */
export async function returnAfterStepBack(): Promise<void> {
  // The copy may be the page as it was left: still waiting, with the password in its field.
  addEventListener('pageshow', ({ persisted }) => {
    if (!persisted) return;
    if (isSignedIn()) goHome();
    else location.reload();
  });
  const [visit] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
  if (visit?.type !== 'back_forward' || !isSignedIn()) return;
  goHome();
  // Nothing more happens on this page.
  await new Promise(() => {});
}

const isSignedIn = () => localStorage.getItem(STORED_UNDER) !== null;

/** On a phone, the application's start page finds the way. */
const goHome = () => location.replace(location.pathname.endsWith('.html') ? 'index.html' : `/m/${location.search}`);
