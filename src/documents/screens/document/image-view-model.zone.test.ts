/*
 * Keeps one document open while the time zone changes, and checks the day it shows. A computed
 * value is cached, so this also needs `calendar.update()` to make it outdated.
 */
import '../../../../tests/support/unit';
import { expect, test } from 'vitest';
import { computed } from 'vue';
import { calendar } from '../../../localization';
import { fakeServices } from '../../../shell/fake-services';
import type { ImageRecord } from '../../model/image-record';
import { ImageViewModel } from './image-view-model';

test('the day of an open document is that of the place', () => {
  const services = fakeServices({
    pdfService: { createPdfViewer: () => ({}) as never },
    user: { getUserPrivateKey: () => 'key' },
  });
  const viewModel = new ImageViewModel(services, { customActionsCallback: () => [] });
  viewModel.setImage({ _id: 'a', date: '2026-12-13T14:00:00Z', images: [] } as unknown as ImageRecord);
  const shown = computed(() => viewModel.imgUI?.date);
  const days = ['Europe/Sofia', 'Pacific/Auckland', 'America/New_York'].map((place) => {
    process.env.TZ = place;
    calendar.update();
    return shown.value;
  });
  // 14:00 UTC is 16:00 in Sofia and 09:00 in New York, but already 03:00 on the 14th in Auckland.
  expect(days).toEqual(['13 Dec 2026', '14 Dec 2026', '13 Dec 2026']);
});
