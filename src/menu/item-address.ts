import type { MenuData, MenuItem } from './menu-data';
import { page } from './page';

/** Partner pages are named with or without a slash in front; "/" is the first one. */
export function partnerPage(item: MenuItem): string | undefined {
  const name = item.ordavioPage?.trim();
  return name && name.length > 1 ? name.replace(/^\//, '') : name;
}

/** On the service's site the way to the partner leads over a page that signs the patient in there. The application
 *  knows its address, so without the application there is none. */
function partnerAddress(item: MenuItem, { isVemora, calendarCountry }: MenuData): string | undefined {
  const name = partnerPage(item);
  if (name === undefined) return;
  if (isVemora) return page.$ordavioHelper?.getRedirectUrl(name, calendarCountry);
  return name === '/' ? name : `/${name}`;
}

function serviceAddress(item: MenuItem, { isVemora, vemoraUrl }: MenuData): string | undefined {
  const { vemoraSection: section, url } = item;
  if (section && !isVemora) return `/vemora/app?preloadSection=${section}`;
  if (section) return `/m/#tabstrip-${section === 'condition' ? 'condition-create' : section}`;
  if (url && item.isVemoraUrl) return isVemora ? url : vemoraUrl + url;
}

function plainAddress({ url, urlKey }: MenuItem, data: MenuData): string | undefined {
  return url ?? (urlKey && (data as unknown as Record<string, string>)[urlKey]);
}

/** Where an item leads: a partner page before a page of the service, and that before a plain address. */
export const itemAddress = (item: MenuItem, data: MenuData): string | undefined =>
  partnerAddress(item, data) ?? serviceAddress(item, data) ?? plainAddress(item, data);
