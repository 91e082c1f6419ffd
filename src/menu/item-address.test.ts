/*
 * Checks `itemAddress` for the same item on both sites, with a stub in place of the application's
 * helper. The stub is a shared global, so it is set inside the test and removed after each one.
 */
import { afterEach, describe, expect, it } from 'vitest';
import { itemAddress } from './item-address';
import { type MenuItem, prepareMenuData } from './menu-data';
import { page } from './page';

const vemoraUrl = 'https://vemora.example';
const addressOn = (site: 'service' | 'partner', item: MenuItem) =>
  itemAddress(item, prepareMenuData({ vemoraUrl, calendarCountry: 'bg' }, site === 'service'));

afterEach(() => {
  page.$ordavioHelper = undefined;
});

describe('itemAddress', () => {
  // The order of precedence shows in the row with both a section and a `url`: the section wins. In
  // the row " /patient ", trimming and dropping the slash give "patient", and the partner's site
  // puts the slash back.
  it.each<[MenuItem, onService: string | undefined, onPartner: string | undefined]>([
    [{ vemoraSection: 'messages' }, '/m/#tabstrip-messages', '/vemora/app?preloadSection=messages'],
    [{ vemoraSection: 'condition' }, '/m/#tabstrip-condition-create', '/vemora/app?preloadSection=condition'],
    [{ ordavioPage: ' /patient ' }, 'to patient in bg', '/patient'],
    [{ ordavioPage: '/' }, 'to / in bg', '/'],
    [{ ordavioPage: '' }, 'to  in bg', '/'],
    [{ url: '/prices', isVemoraUrl: true }, '/prices', 'https://vemora.example/prices'],
    [{ url: 'https://elsewhere.example' }, 'https://elsewhere.example', 'https://elsewhere.example'],
    [{ urlKey: 'vemoraUrl' }, vemoraUrl, vemoraUrl],
    [{ vemoraSection: 'profile', url: '/prices' }, '/m/#tabstrip-profile', '/vemora/app?preloadSection=profile'],
    [{}, undefined, undefined],
  ])('%o', (item, onService, onPartner) => {
    page.$ordavioHelper = { getRedirectUrl: (name, country) => `to ${name} in ${country}` };
    expect(addressOn('service', item)).toBe(onService);
    expect(addressOn('partner', item)).toBe(onPartner);
  });

  it('has no address of a partner page while the application is not there', () => {
    // No stub is set here, so the optional call gives undefined, and the item has no other field
    // to fall back on.
    expect(addressOn('service', { ordavioPage: 'patient' })).toBeUndefined();
  });
});
