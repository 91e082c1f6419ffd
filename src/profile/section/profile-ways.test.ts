/*
 * Builds ProfileModule on fake services and follows where its navigation methods lead. Calls from
 * markup must open the matching profile rows, and pressing a row must in turn use a method that
 * was replaced on the module. The last test checks which views are passed on to the reporting
 * service when the user goes back.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { fakeServices } from '../../shell/fake-services';
import type { AccountSettingsService } from '../settings/account-settings-service';
import { ProfileModule } from './profile-module';

/** Fake of a control on the page. */
class Tile {
  readonly dataset = { category: 'skin' };
}
afterEach(() => vi.unstubAllGlobals());

test('markup of an edition leads where the rows of the profile lead', async () => {
  const opened: string[] = [];
  const rowOf = (name: string) => ({ name, text: '', icon: '', group: 'person' as const, order: 1 });
  const names = ['vitals', 'lab-results', 'images', 'images-skin', 'history', 'family', 'vouchers', 'subscriptions'];
  const services = fakeServices({
    featureParts: { ready: async () => {} },
    profileRows: names.map((name) => ({ ...rowOf(name), open: () => void opened.push(name) })),
    viewService: { registerViews: vi.fn() },
  });
  // Makes a Tile count as an instance of both classes during this test; afterEach removes the
  // stubs again.
  vi.stubGlobal('Element', Tile);
  vi.stubGlobal('HTMLElement', Tile);
  const module = new ProfileModule(services, {} as AccountSettingsService);
  await module.onVitalsTapped();
  await module.onLabResultsTapped();
  await module.onImagesTapped();
  // The same method leads to another row here: the tile's category "skin" selects "images-skin",
  // while the call without a tile opens "images".
  await module.onImagesTapped(new Tile() as never);
  await module.onHistoryTapped();
  await module.onFamilyTapped();
  await module.onVoucherTapped();
  await module.onSubscriptionsLinkTapped();
  // Each row records its own name, so a wrong, missing or repeated opening changes the list.
  expect(opened).toEqual(names);
});

test('a row leads where an edition has put a way of its own in place', async () => {
  const open = vi.fn();
  const rowOf = (name: string, category?: string) =>
    ({ name, category, text: '', icon: '', group: 'person', order: 1, open }) as const;
  const rows = [rowOf('vitals'), rowOf('images-skin', 'skin'), rowOf('clinic')];
  const module = new ProfileModule(
    fakeServices({
      featureParts: { ready: async () => {} },
      profileRows: rows,
      viewService: { registerViews: vi.fn() },
    }),
    {} as AccountSettingsService,
  );
  const own = vi.fn(async () => {});
  // Replaced on the finished instance, so openRow must look the methods up when a row is pressed.
  Object.assign(module, { onVitalsTapped: own, onImagesTapped: own });
  const press = {} as Event;
  for (const row of rows) module.openRow(row, press);
  // The rows for vitals and skin images each call the replacement with just the event. Only
  // "clinic", which has no such method, falls back to its own open, hence the 1.
  expect([own.mock.calls, open.mock.calls.length]).toEqual([[[press], [press]], 1]);
});

test('who follows the reports hears which of them was left', () => {
  const left: string[] = [];
  const services = fakeServices({
    moduleService: { getModuleByName: () => ({ isReportView: (id: string) => id === '#report' }) as never },
    reportingService: { onNavigateBack: ({ oldView }) => void left.push(oldView) },
    viewService: { registerViews: vi.fn() },
  });
  const module = new ProfileModule(services, {} as AccountSettingsService);
  for (const oldView of ['#vitals', '#report']) module.onNavigateBack({ oldView, newView: '#profile' });
  // The fake accepts only "#report" as a report view, so leaving "#vitals" must not reach the
  // reporting service.
  expect(left).toEqual(['#report']);
});
