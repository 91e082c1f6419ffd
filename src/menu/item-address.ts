import type { MenuData, MenuItem } from './menu-data';
import { page } from './page';

/** Returns the name of the partner's page to which an item leads, such as "doctors" for "/doctors". Only the partner's
 *  first page keeps its slash: its name is "/". */
export function partnerPage(item: MenuItem): string | undefined {
  const name = item.ordavioPage?.trim();
  return name && name.length > 1 ? name.replace(/^\//, '') : name;
}

function partnerAddress(item: MenuItem, { isVemora, calendarCountry }: MenuData): string | undefined {
  const name = partnerPage(item);
  if (name === undefined) return;
  // This address signs the patient in on the partner's site. It is undefined until the application has started.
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

export const itemAddress = (item: MenuItem, data: MenuData): string | undefined =>
  partnerAddress(item, data) ?? serviceAddress(item, data) ?? plainAddress(item, data);
