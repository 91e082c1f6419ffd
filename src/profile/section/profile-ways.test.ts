import { afterEach, expect, test, vi } from 'vitest';
import { fakeServices } from '../../shell/fake-services';
import type { AccountSettingsService } from '../settings/account-settings-service';
import { ProfileModule } from './profile-module';

/** A control of the page. */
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
  vi.stubGlobal('Element', Tile);
  vi.stubGlobal('HTMLElement', Tile);
  const module = new ProfileModule(services, {} as AccountSettingsService);
  await module.onVitalsTapped();
  await module.onLabResultsTapped();
  await module.onImagesTapped();
  await module.onImagesTapped(new Tile() as never);
  await module.onHistoryTapped();
  await module.onFamilyTapped();
  await module.onVoucherTapped();
  await module.onSubscriptionsLinkTapped();
  expect(opened).toEqual(names);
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
  expect(left).toEqual(['#report']);
});
