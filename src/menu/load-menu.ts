import { wait } from '../shell/helpers/wait';
import { CustomMenu } from './custom-menu';
import { CustomMenuBuilder } from './custom-menu-builder';
import { clearLoadingMarks } from './loading-mark';
import { type MenuData, type MenuReply, prepareMenuData } from './menu-data';
import { elementById, page } from './page';

async function readMenuData(isVemora: boolean, query = ''): Promise<MenuReply> {
  const address = isVemora ? '/api/v1/specific-menu-data' : '/vemora/menu';
  const response = await fetch(address + query, { headers: { Accept: 'application/json' } });
  if (!response.ok) throw new Error(`The menu's data came with status ${response.status}.`);
  return response.json();
}

/** Waits up to a second for the tab strip. Resolves with null if the page has none. */
async function findTabStrip({ isVemora, tabStripMenuId }: MenuData): Promise<HTMLElement | null> {
  const find = () => document.getElementById(tabStripMenuId);
  for (let attempt = 0; attempt < 20; attempt++) {
    // On a partner's site, also waits until the site's own script has set `pageName`. The menu needs this name to
    // highlight the current page.
    if (find() && (isVemora || page.pageName)) break;
    await wait(50);
  }
  return find();
}

/** Loads and shows the menu. Calls `onHeader` as soon as the menu is in the page's header. */
export async function loadMenu(onHeader: (menu: CustomMenu) => void): Promise<void> {
  const isVemora = Boolean(page.isVemoraSite);
  const [reply, header] = await Promise.all([readMenuData(isVemora), elementById('custom-home-menu')]);
  const data = prepareMenuData(reply, isVemora);
  const builder = new CustomMenuBuilder(data);
  const menu = new CustomMenu(data);
  menu.place(builder.headerMenu(), header);
  menu.showGreeting();
  onHeader(menu);

  const tabStrip = await findTabStrip(data);
  if (tabStrip) menu.place(builder.tabStripMenu(), tabStrip);
  menu.refreshCounts();
  menu.updateActiveClasses();
  // If the user comes back to this page, the clicked link may still be marked as loading.
  window.addEventListener('pageshow', () => setTimeout(clearLoadingMarks, 10));

  if (!data.dosespotVisible) return;
  const { specific } = await readMenuData(isVemora, '?additional=true');
  const count = specific?.dosespotNotificationsCount;
  if (count !== undefined) menu.updateUnreadTags({ count }, 'dosespotNotifications');
}
