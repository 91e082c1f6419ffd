import type { HeaderMenu } from '../shell/header-menu';
import { wait } from '../shell/helpers/wait';
import type { SectionService } from '../shell/navigation/section-service';

/** Globals that the menu uses: data from the site, and objects of the application. The application's objects are
 *  missing on pages where it doesn't run. */
interface Page {
  /** true on the service's own site, false on the booking partner's */
  isVemoraSite?: boolean;
  /** name of the current page on the partner's site */
  pageName?: string;
  trackError?(message: string): void;
  $ss?: Pick<SectionService, 'currentSection' | 'goToSection'>;
  $ms?: { logout(): void };
  $ordavioHelper?: { getRedirectUrl(page: string, country: string): string };
  customMenuModule?: HeaderMenu;
}

export const page = globalThis as unknown as Page;

export function report(problem: string): void {
  (page.trackError ?? console.error)(problem);
}

/** Waits until the application has published the object. */
export async function pageObject<Name extends '$ss' | '$ordavioHelper'>(name: Name): Promise<NonNullable<Page[Name]>> {
  // The pauses grow (backoff), because on a page without the application the loop never ends.
  for (let pause = 50; ; pause *= 1.2) {
    const found = page[name];
    if (found) return found;
    await wait(pause);
  }
}

/** Resolves with the element with this id, as soon as it is on the page. */
export function elementById(id: string): Promise<HTMLElement> {
  return new Promise((resolve) => {
    const observer = new MutationObserver(look);
    function look() {
      const element = document.getElementById(id);
      if (!element) return;
      observer.disconnect();
      resolve(element);
    }
    observer.observe(document, { childList: true, subtree: true });
    look();
  });
}
