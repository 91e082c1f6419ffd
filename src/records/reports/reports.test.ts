/*
 * Runs the reports from `createReport` up to what their view models show, against an imitated
 * server. A test changes the shared `state`, gets its services from `open()`, and renders a report
 * with `show()`. It then changes options through `optionsOf` and waits with `settled()` for the
 * reading that follows. The last test does without `open()` and checks how the list of reports is
 * opened from the profile.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import { fakeServices } from '../../shell/fake-services';
import { RequestError } from '../../shell/requests/request-error';
import type { Condition } from '../model/condition';
import type { HistoryAction, TreatmentEfficiencyRow } from '../model/history';
import type { Treatment } from '../model/treatment';
import { createReport } from './create-report';
import type { ConditionDensityReportViewModel } from './density/condition-density-report-view-model';
import type { TreatmentEfficiencyOptionsViewModel } from './efficiency/treatment-efficiency-options-view-model';
import type { TreatmentEfficiencyReportViewModel } from './efficiency/treatment-efficiency-report-view-model';
import type { ReportViewModel } from './frame/report-view-model';
import type { ConditionHistoryOptionsViewModel } from './history/condition-history-options-view-model';
import type { ConditionHistoryReportViewModel } from './history/condition-history-report-view-model';
import type { ConditionInsightsOptionsViewModel } from './insights/condition-insights-options-view-model';
import type { ConditionInsightsReportViewModel } from './insights/condition-insights-report-view-model';
import { reportViews } from './report-views';
import { ReportingService } from './reporting-service';
import { ReportsModule } from './reports-module';

const { conditionDensity, conditionInsights, conditionsHistory, symptomFrequency, treatmentEfficiency } = reportViews;
/**
 * The numbers that the three `test.each(all)` tests run through. A new report gets these tests
 * only if it is added here. `reportPicker` and `treatmentEfficiencyOptions` have numbers too, but
 * are left out.
 */
const all = [conditionDensity, conditionInsights, conditionsHistory, symptomFrequency, treatmentEfficiency];

/**
 * Noon of the local time zone, so that the text stands for the same calendar day in whichever zone
 * the tests run. `month` counts from 0: `day(2021, 0, 2)` is 2 January 2021.
 */
const day = (year: number, month = 0, date = 1) => new Date(year, month, date, 12).toISOString();

/**
 * Freezes a record with everything inside it. Modules run in strict mode, so a report that writes
 * to a record it was given throws, and its test fails.
 */
function frozen<Value>(value: Value): Value {
  // `typeof null` is 'object' as well, and `Object.values(null)` would throw, hence the second
  // check.
  if (typeof value === 'object' && value) Object.values(value).forEach(frozen);
  return Object.freeze(value);
}

const condition = (_id: string, name: string, dateCreated: string, dateUpdated: string): Condition =>
  frozen({
    _id,
    name,
    isActive: true,
    severity: 3 as const,
    dateCreated,
    dateUpdated,
    symptoms: [{ _id: 's', name: 'Cough', isActive: true, severity: 2 as const, dateCreated, dateUpdated }],
  });

const rowOf = (conditionId: string): TreatmentEfficiencyRow =>
  frozen({
    conditionId,
    conditionName: `Condition ${conditionId}`,
    isActive: true,
    dateStarted: day(2026),
    treatmentItemName: 'Iron',
    efficiency: 3,
    isDirect: true,
    days: 4,
    severityDelta: -1,
    symptomNames: ['Cough'],
  });

/**
 * What the imitated server and site answer. Most of it is read at the moment of a request, so a
 * test can change it while a report is open. `isHidden` is the exception: `open()` reads it once,
 * so it has to be set before.
 */
const state = {
  conditions: [] as Condition[],
  rows: [] as TreatmentEfficiencyRow[],
  /** for each request for the history, the number of events that the service returns */
  pages: [] as number[],
  isOnLine: true,
  isFailing: false,
  isHidden: false,
};

// Fills the same object again, because the functions above and below hold on to it. `pages` needs
// a new array each time, as requests take their numbers out of it. Condition 'b' is the later one
// and has no name, which several tests rely on.
beforeEach(() =>
  Object.assign(state, {
    conditions: [condition('a', 'Asthma', day(2019), day(2019)), condition('b', '', day(2021), day(2021, 0, 2))],
    rows: [rowOf('a'), rowOf('b')],
    pages: [],
    isOnLine: true,
    isFailing: false,
    isHidden: false,
  }),
);

function open() {
  // Makes a request that can be watched. `value` is called anew for each request, after the check
  // for a failure, so a failed request takes no number out of `state.pages`.
  const answering = <Value>(value: () => Value) =>
    vi.fn(async (..._asked: unknown[]) => {
      if (state.isFailing) throw new RequestError('The service is down', 500);
      return value();
    });
  // All events have the same date, so a history puts them into a single day, and `days[0].rows`
  // counts everything that was read.
  const event = (): HistoryAction => ({ type: 120, date: day(2026), details: { treatmentItemName: 'Iron' } });
  // When `state.pages` is used up, a request for the history returns one event. `getOne` and the
  // request for treatments don't depend on `state.conditions` being in any order.
  const server = {
    action: { getWhere: answering(() => Array.from({ length: state.pages.shift() ?? 1 }, event)) },
    condition: {
      getAll: answering(() => state.conditions),
      getOne: vi.fn(async (id: string) => state.conditions.find(({ _id }) => _id === id)!),
    },
    treatment: { getWhere: answering((): Treatment[] => []) },
    treatmentEfficiency: { getAll: answering(() => state.rows) },
  };
  let options: unknown;
  const readings: Promise<unknown>[] = [];
  const services = fakeServices({
    cacheService: {
      // Like the real cache, this never rejects.
      getInitialData: (_key, load, fallback) => load().catch(() => fallback),
      // Since the cache hides a failure behind the fallback, this text is the sign that one
      // occurred.
      problemOf: () => (state.isFailing ? 'Out of order' : ''),
    },
    dialogs: { showMessage: vi.fn(async () => {}) },
    navigation: { goBackAndWait: vi.fn(async () => {}), navigate: vi.fn() },
    server: server as never,
    site: { isOnLine: () => state.isOnLine },
    user: { isShare: state.isHidden, dataVisible: false },
    viewService: {
      navigateToView: ((_view: unknown, viewModel: unknown) => {
        // Keeps the view model of the view opened last, which `optionsOf` then returns.
        options = viewModel;
      }) as never,
      // Keeps the promise of each reading that a report starts after it was rendered, so that
      // `settled()` can wait for it or expect its failure.
      showLoading: (_view, reading) => void readings.push(reading),
    },
  });
  // Renders the report as `navigateToReport` does, but without a view. A failed reading therefore
  // rejects here, where a test can expect it.
  const show = async <Shown extends ReportViewModel<never>>(number: number, argument?: unknown) => {
    const report = createReport(services, number) as unknown as Shown;
    await report.render(argument as never);
    return report;
  };
  return {
    server,
    services,
    show,
    // Reads `options` right after the click, so `onOptionsClick` has to open its view without
    // waiting for anything first.
    optionsOf: <Options>(report: Pick<ReportViewModel, 'onOptionsClick'>) => {
      report.onOptionsClick();
      return options as Options;
    },
    /** resolves when the report was read again */
    settled: () => readings.at(-1),
  };
}

// A server that answers with error 500 and a device without a connection lead to the same message.
// In the second case no request may be sent at all.
test.each(all)('report %i says that there is no connection, whatever failed', async (number) => {
  const { server, show } = open();
  state.isFailing = true;
  await expect(show(number)).rejects.toThrow(texts.offlineModeMessage);
  // Forgets the requests of the first half, which would otherwise be counted at the end. The mocks
  // keep their answers.
  vi.clearAllMocks();
  Object.assign(state, { isFailing: false, isOnLine: false });
  await expect(show(number)).rejects.toThrow(texts.offlineModeMessage);
  const reads = Object.values(server).flatMap((service) => Object.values(service));
  expect(reads.flatMap(({ mock }) => mock.calls)).toEqual([]);
});

test.each(all)('report %i says when there is nothing to tell', async (number) => {
  Object.assign(state, { conditions: [], rows: [] });
  const { optionsVisible, reportAvailable } = await open().show(number);
  expect([reportAvailable, optionsVisible]).toEqual([false, false]);
});

test.each(all)('report %i asks for nothing that isn’t shared with whoever has the link', async (number) => {
  // Has to come before `open()`, which copies it into `user.isShare`.
  state.isHidden = true;
  const { server, show } = open();
  expect((await show(number)).reportAvailable).toBe(false);
  expect(Object.values(server).flatMap((service) => Object.values(service).flatMap(({ mock }) => mock.calls))).toEqual(
    [],
  );
});

// The record is frozen, so the report has to put the name into a copy. The condition is active,
// and its period therefore ends with "Today", although it was last updated on 2 January 2021.
test('the history of an unnamed condition gives it a name, and leaves its record alone', async () => {
  const { show } = open();
  const [, unnamed] = state.conditions;
  const report = await show<ConditionHistoryReportViewModel>(conditionsHistory, unnamed);
  expect([report.condition!.name, unnamed!.name]).toEqual(['Unknown condition', '']);
  expect(report.conditionPeriod).toBe('1 January, 2021 - Today');
});

test('a history grows by pages, and begins anew with other options', async () => {
  const { optionsOf, server, settled, show } = open();
  // The first page is full with 50 events, so there may be more. The second has 3, fewer than the
  // limit, and ends the list. The 2 belong to the reading with other options.
  state.pages = [50, 3, 2];
  const report = await show<ConditionHistoryReportViewModel>(conditionsHistory);
  const asked = () => server.action.getWhere.mock.lastCall!;
  // Without an argument the report takes the latest condition, 'b'. It asks for the events of this
  // condition and for whatever happened since the day it began, from midnight on, although the
  // record says noon.
  expect(asked()).toMatchObject([
    { $or: [{ 'details.conditionId': { $objectId: 'b' } }, { date: { $gte: new Date(2021, 0, 1).toISOString() } }] },
    { sort: { field: 'date', order: -1 }, paging: { skip: 0, limit: 50 } },
  ]);
  expect([report.days[0]!.rows.length, report.hasMore]).toEqual([50, true]);

  // This option is changed without a press on "Done", so it must have no effect.
  optionsOf<ConditionHistoryOptionsViewModel>(report).sortOrder = 1;
  // The second press comes while the first is still being answered and must not send a request of
  // its own. Otherwise the list would take in the next page too and have 55 events, not 53.
  report.showMore();
  report.showMore();
  await settled();
  expect(asked()[1]).toEqual({ sort: { field: 'date', order: -1 }, paging: { skip: 50, limit: 50 } });
  expect([report.days[0]!.rows.length, report.hasMore]).toEqual([53, false]);

  const options = optionsOf<ConditionHistoryOptionsViewModel>(report);
  options.conditionId = 'a';
  options.sortOrder = 1;
  // With two groups switched off, the request names the types it wants and drops the part that
  // asks by date alone.
  Object.assign(options.selectedActions, { vitals: false, treatments: false });
  await options.onDone();
  await settled();
  expect(asked()).toEqual([
    { $or: [{ 'details.conditionId': { $objectId: 'a' }, type: { $in: [10, 20, 30, 40, 50, 60, 70, 80] } }] },
    { sort: { field: 'date', order: 1 }, paging: { skip: 0, limit: 50 } },
  ]);
  // The 2 new events replace the 53 old ones, as the reading starts again at 0.
  expect([report.condition!.name, report.days[0]!.rows.length]).toEqual(['Asthma', 2]);
});

test('an open history takes in what another device has added, as far as it was read', async () => {
  const { server, services, settled, show } = open();
  // Two pages of 50 are read first. Each 'running' event then reads all 100 again in one request:
  // 100 events mean that there may be more, 99 that the end was reached.
  state.pages = [50, 50, 100, 99];
  const report = await show<ConditionHistoryReportViewModel>(conditionsHistory);
  report.showMore();
  await settled();
  for (const hasMore of [true, false]) {
    services.appState.trigger('running', {});
    await vi.waitFor(() => expect(report.hasMore).toBe(hasMore));
    expect(server.action.getWhere.mock.lastCall![1]).toMatchObject({ paging: { skip: 0, limit: 100 } });
  }
  expect(report.actions).toHaveLength(99);
  // After `dispose` the report no longer listens, so the number of requests stays at four: two
  // pages and two readings.
  report.dispose();
  services.appState.trigger('running', {});
  expect(server.action.getWhere).toHaveBeenCalledTimes(4);
});

test('a page of the history that is asked for while it is read again isn’t left out', async () => {
  const { services, settled, show } = open();
  // The first page, the same page read again, and the one asked for meanwhile: 50 + 20 = 70
  // events. With 50, the second reading would have overwritten the new page.
  state.pages = [50, 50, 20];
  const report = await show<ConditionHistoryReportViewModel>(conditionsHistory);
  services.appState.trigger('running', {});
  report.showMore();
  await settled();
  expect(report.actions).toHaveLength(70);
});

test('a history of nothing is refused', async () => {
  const { optionsOf, services, show } = open();
  const options = optionsOf<ConditionHistoryOptionsViewModel>(await show(conditionsHistory));
  // With every group off there is nothing to ask for, so `onDone` shows a message and leaves the
  // options open.
  options.selectedActions = { conditions: false, symptoms: false, treatments: false, vitals: false };
  await options.onDone();
  expect(services.dialogs.showMessage).toHaveBeenCalledWith('Please select at least one action.');
  expect(services.navigation.goBackAndWait).not.toHaveBeenCalled();
});

test.each([conditionsHistory, conditionInsights])(
  'report %i stays until it is read with other options, and says why it can’t be once these have closed',
  async (number) => {
    const { optionsOf, services, settled, show } = open();
    const report = await show<ConditionHistoryReportViewModel & ConditionInsightsReportViewModel>(number);
    // Covers the fields of both kinds of report. Those that a report doesn't have are undefined
    // before and after, so they don't disturb the comparison.
    const shown = () => [report.actions, report.charts, report.condition, report.conditionName];
    const before = shown();
    let close = () => {};
    // Holds the options open until the test calls `close`. `onDone` has to call `goBackAndWait`
    // before it waits for anything else, or `close` would still be the empty function.
    services.navigation.goBackAndWait = () => new Promise((resolve) => (close = resolve));
    state.isFailing = true;
    const options = optionsOf<ConditionHistoryOptionsViewModel | ConditionInsightsOptionsViewModel>(report);
    options.conditionId = 'a';
    const closing = options.onDone();
    // No reading may start while the options are still closing.
    expect(settled()).toBeUndefined();
    close();
    await closing;
    await expect(settled()).rejects.toThrow(texts.offlineModeMessage);
    expect(shown()).toEqual(before);
  },
);

test('insights are those of the latest condition or of a chosen one; opened for one they stay with it', async () => {
  const { optionsOf, settled, show } = open();
  const report = await show<ConditionInsightsReportViewModel>(conditionInsights);
  expect([report.conditionName, report.optionsVisible]).toEqual(['Unknown condition', true]);
  const options = optionsOf<ConditionInsightsOptionsViewModel>(report);
  options.conditionId = 'a';
  expect(options.description).toBe('Current condition (1 January, 2019 - Today)');
  await options.onDone();
  await settled();
  expect(report.conditionName).toBe('Asthma');
  // The server returns no treatments, so there is no chart of them.
  expect([Boolean(report.charts.symptoms), report.charts.treatments]).toEqual([true, undefined]);

  // An id given at the opening hides the options, unlike an id chosen in them.
  const settledOne = await show<ConditionInsightsReportViewModel>(conditionInsights, 'a');
  expect([settledOne.conditionName, settledOne.optionsVisible]).toEqual(['Asthma', false]);
});

test('chosen conditions are compared; none means all', async () => {
  const { optionsOf, show } = open();
  const report = await show<TreatmentEfficiencyReportViewModel>(treatmentEfficiency);
  // Opens the options anew for each choice. The conditions are read straight after `onDone`, so
  // the choice has to take effect at once, without a further request.
  const choose = (checked: boolean) => {
    const options = optionsOf<TreatmentEfficiencyOptionsViewModel>(report);
    options.conditions[0]!.checked = checked;
    options.onDone();
    return report.conditions.map(({ conditionId }) => conditionId);
  };
  // The elements are evaluated from left to right: first 'a' is checked, then it is unchecked
  // again, which leaves none and so brings back both.
  expect([report.badgeVisible, choose(true), choose(false)]).toEqual([true, ['a'], ['b', 'a']]);
});

test('the years between the first and the last are passed one by one', async () => {
  const report = await open().show<ConditionDensityReportViewModel>(conditionDensity);
  const shown = () => [
    report.currentYear,
    report.isPreviousDisabled,
    report.isNextDisabled,
    report.chart.series[0]!.values[0],
  ];
  const years = [shown()];
  for (const step of ['previousYear', 'previousYear', 'previousYear', 'nextYear'] as const) {
    report[step]();
    years.push(shown());
  }
  // Begins with the last year. 'b' lasted from 1 to 2 January 2021, which is 2 of 31 days, and 'a'
  // had a single day in 2019. The year 2020 has no condition, but is still shown, with null. The
  // third step back stays at 2019.
  expect(years).toEqual([
    [2021, false, true, (2 / 31) * 100],
    [2020, false, false, null],
    [2019, true, false, (1 / 31) * 100],
    [2019, true, false, (1 / 31) * 100],
    [2020, false, false, null],
  ]);
});

test('the profile opens one list of reports again and again', () => {
  const bindView = vi.fn();
  const navigate = vi.fn();
  const services = fakeServices({ navigation: { navigate }, viewService: { bindView } });
  const module = new ReportsModule(services);
  // Set afterwards, because the module needs the services for its own construction.
  services.moduleService = { getModuleByName: () => module } as never;
  const reporting = new ReportingService(services);
  reporting.navigateToReportPicker();
  reporting.navigateToReportPicker();
  // Two openings navigate twice, but bind one and the same view model.
  expect([navigate.mock.calls.length, new Set(bindView.mock.calls.map(([, model]) => model)).size]).toEqual([2, 1]);
  const ids = ['#tabstrip-profile-report-picker', '#treatment-efficiency-report-options', '#conditions-history-report'];
  // The history is the first view that `ReportsModule.reportViews` leaves out, as it also opens
  // from a condition.
  expect(ids.map((id) => module.isReportView(id))).toEqual([true, true, false]);
});
