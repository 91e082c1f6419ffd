import { STORED_UNDER } from '../platform/private-key/stored-under';
import { markLoading } from './loading-mark';
import type { MenuData } from './menu-data';
import { page } from './page';

/** The reader wants another window or tab, and this page stays as it is. */
const opensElsewhere = (link: HTMLAnchorElement, { ctrlKey, metaKey, shiftKey }: MouseEvent) =>
  ctrlKey || metaKey || shiftKey || (link.target !== '' && link.target !== '_self');

/** A click on a link to a section: the application on this page changes to it, else the browser follows the link. */
export function openSection(section: string, event: MouseEvent, data: MenuData): void {
  const link = event.currentTarget as HTMLAnchorElement;
  if (opensElsewhere(link, event)) return;
  if (!data.isVemora) markLoading(link, data);
  else if (page.$ss) {
    event.preventDefault();
    page.$ss.goToSection(section);
  }
}

/** The application signs out itself, and the partner's site has a form for it; other pages follow the link. */
export function logOut(event: MouseEvent, { isVemora }: MenuData): void {
  const form = document.querySelector<HTMLFormElement>('#custom-logout-form');
  if (isVemora && page.$ms) page.$ms.logout();
  else if (!isVemora && form) form.submit();
  else {
    // The application would still open, also while it can't ask the service who is signed in.
    localStorage.removeItem(STORED_UNDER);
    return;
  }
  event.preventDefault();
}
