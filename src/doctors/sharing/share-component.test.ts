/*
 * Tests how the view model for sharing turns the patient's choices into updates. Messages and
 * `shareChange` events go into one log, so the expectations check their order as well as their
 * content. The clock stands still in the middle of a month, which makes the computed start of a
 * period predictable.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { installTexts } from '../../localization';
import { homeTable } from '../../localization/texts/tables';
import { fakeServices } from '../../shell/fake-services';
import { DataVisibility, type Share } from '../model/share';
import { ShareDataViewModel } from './share-data-view-model';

beforeEach(() => {
  installTexts(homeTable('en'));
  // Months count from 0, so 4 is May. The 17th differs from the 1st, so a start date that was
  // simply today would fail.
  vi.useFakeTimers({ now: new Date(2030, 4, 17, 10) });
  return () => vi.useRealTimers();
});

const FIRST_OF_MAY = new Date(2030, 4, 1);
const LATER = new Date(2030, 5, 3);

function open(share: Partial<Share> = {}) {
  const log: unknown[] = [];
  const showMessage = vi.fn(async (text: unknown) => void log.push(text));
  // `share` is spread last, so a test can override the kind of sharing or add dates.
  const stored = { _id: 's1', dataVisibilityType: DataVisibility.All, profileVisible: true, ...share } as Share;
  const viewModel = new ShareDataViewModel(
    fakeServices({ dialogs: { showMessage }, shareService: { bind: () => () => {}, getShare: () => undefined } }),
    stored,
  );
  // Bound after the constructor has run, so the log holds only what later changes trigger.
  viewModel.bind('shareChange', ({ shareId, updateData }) => void log.push([shareId, updateData]));
  const choose = (id: number) =>
    viewModel.set(
      'selectedVisbilityOption',
      viewModel.visibilityOptions.find((option) => option.id === id),
    );
  return { choose, log, viewModel };
}

test('a period begins with the month and has no end; without one the dates go', () => {
  const { choose, log, viewModel } = open();
  expect(viewModel.selectedVisbilityOption?.text).toBe('All data');
  choose(DataVisibility.Period);
  expect(viewModel.datepickerHidden).toBe(false);
  viewModel.set('endDate', LATER);
  // Leaving the period clears both dates in the same update, including the end date set just
  // before.
  choose(DataVisibility.None);
  expect([viewModel.datepickerHidden, viewModel.startDate, viewModel.endDate]).toEqual([true, null, null]);
  viewModel.set('profileVisible', false);
  expect(log).toEqual([
    ['s1', { dataVisibilityType: DataVisibility.Period, startDate: FIRST_OF_MAY.toISOString(), endDate: null }],
    // The request contains only the date. If it contained the kind of sharing too, it could restart a sharing that the
    // patient has ended on another device.
    ['s1', { endDate: LATER.toISOString() }],
    ['s1', { dataVisibilityType: DataVisibility.None, startDate: null, endDate: null }],
    ['s1', { profileVisible: false }],
  ]);
});

test('a period without any date begins with the month again, once the patient has read why', async () => {
  const { log, viewModel } = open({ dataVisibilityType: DataVisibility.Period, startDate: LATER.toISOString() });
  // No end date was given, so this removes the only date of the period.
  viewModel.set('startDate', null);
  // The update follows only after the message's promise has resolved, later than `set` returns, so
  // the test has to wait for it.
  await vi.waitFor(() =>
    expect(log).toEqual([
      'Please set at least one of the dates',
      ['s1', { startDate: FIRST_OF_MAY.toISOString(), endDate: null }],
    ]),
  );
});

test('a share of a kind that nobody knows shows no choice', () => {
  // No option has the id 7, so the selection is null, and opening such a share must not send an
  // update.
  const { log, viewModel } = open({ dataVisibilityType: 7 as never });
  expect([viewModel.selectedVisbilityOption, viewModel.datepickerHidden, log]).toEqual([null, true, []]);
});
