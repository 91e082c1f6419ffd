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
  const names = ['vitals', 'lab-results', 'images', 'images-skin', 'family', 'vouchers', 'subscriptions'];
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
  await module.onFamilyTapped();
  await module.onVoucherTapped();
  await module.onSubscriptionsLinkTapped();
  expect(opened).toEqual(names);
});
