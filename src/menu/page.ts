import type { HeaderMenu } from '../shell/header-menu';
import { wait } from '../shell/helpers/wait';
import type { SectionService } from '../shell/navigation/section-service';

/** What the menu finds on a page: facts that the site writes there, and the application's objects where it runs. */
interface Page {
  /** the service's own site, not the booking partner's */
  isVemoraSite?: boolean;
  /** the current page of the partner's site */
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

/** An object that the application publishes once it has started. Many pages have no application, so this asks ever
 *  more seldom. */
export async function pageObject<Name extends '$ss' | '$ordavioHelper'>(name: Name): Promise<NonNullable<Page[Name]>> {
  for (let pause = 50; ; pause *= 1.2) {
    const found = page[name];
    if (found) return found;
    await wait(pause);
  }
}

/** The element with this id, now or as soon as it is on the page. */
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
