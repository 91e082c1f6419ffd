import { STORED_UNDER } from '../platform/private-key/stored-under';
import { markLoading } from './loading-mark';
import type { MenuData } from './menu-data';
import { page } from './page';

/** Returns whether a click opens the link in another window or tab, so that this page stays as it is. */
const opensElsewhere = (link: HTMLAnchorElement, { ctrlKey, metaKey, shiftKey }: MouseEvent) =>
  ctrlKey || metaKey || shiftKey || (link.target !== '' && link.target !== '_self');

/** Handles a click on a link to a section. If the application runs on this page, it opens the section. Otherwise the
 *  browser follows the link. */
export function openSection(section: string, event: MouseEvent, data: MenuData): void {
  const link = event.currentTarget as HTMLAnchorElement;
  if (opensElsewhere(link, event)) return;
  if (!data.isVemora) markLoading(link, data);
  else if (page.$ss) {
    event.preventDefault();
    page.$ss.goToSection(section);
  }
}

export function logOut(event: MouseEvent, { isVemora }: MenuData): void {
  const form = document.querySelector<HTMLFormElement>('#custom-logout-form');
  if (isVemora && page.$ms) page.$ms.logout();
  else if (!isVemora && form) form.submit();
  else {
    // Removes the private key, because the next person at this device could otherwise open the user's messages.
    localStorage.removeItem(STORED_UNDER);
    // The browser now follows the link to the page for signing out.
    return;
  }
  event.preventDefault();
}
