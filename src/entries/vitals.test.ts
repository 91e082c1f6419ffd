/*
 * Enters readings of vitals and checks what is stored, shown and said to the user. `open` gives a
 * test a played record with its server and services. `type` fills in the form and presses "Add",
 * while `add` just opens the form, so that a test can step in before `onVitalAddedTapped`.
 * Temperature, glucose and weight are stored in °F, mg/dL and lb, and converted from and to the
 * person's unit. The clock starts at `NOW`, which makes the ages from `minutesAgo` exact.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { config } from '../config';
import { formatDate, scheduledDatesHelper, texts } from '../localization';
import type { PatientProfile } from '../profile';
import { keepUnitSettings } from '../profile/display-units';
import type { VitalArchiveEntry } from '../records';
import { consts } from '../records/vitals/consts';
import { VitalDetailsViewModel } from '../records/vitals/details/vital-details-view-model';
import type { VitalName } from '../records/vitals/model/vital';
import { RequestError } from '../shell/requests/request-error';
import { minutesAgo, NOW, open } from './played-vitals';

beforeEach(() => {
  vi.useFakeTimers({ now: NOW });
});
afterEach(() => vi.useRealTimers());

test('a form that is open since yesterday says when its reading will count', async () => {
  const form = await open().add('pulseRate');
  // The clock starts at noon on 15 June, so 20 hours lead to 08:00 on the 16th. The form must show
  // the present time, not the one at which it was opened.
  vi.advanceTimersByTime(20 * 3_600_000);
  expect([form.date, form.time]).toEqual([formatDate(new Date(2026, 5, 16), scheduledDatesHelper.FORMAT3), '08:00']);
  form.dispose();
});

/**
 * The first indicator is the latest reading. A no-break space joins its number and unit, and
 * becomes a plain one here to match the expected texts.
 */
const lastText = (details: VitalDetailsViewModel) => details.indicators[0]!.text.replace('\u00a0', ' ');

// The limits apply in the person's own unit: 37 is refused as °F, and 98.6 as °C. A decimal comma
// counts like a point, so "37,2" is stored as 37.2 × 1.8 + 32 = 98.96. "7a" is refused instead of
// being read as 7.
test.each<[VitalName, PatientProfile, typed: string[], stored: unknown, shown: string, refused: string[][]]>([
  ['pulseRate', {}, ['72'], 72, '72 bpm', [['29'], ['351'], ['0'], ['']]],
  ['respiratoryRate', {}, ['15'], 15, '15 bpm', [['0.5'], ['61'], ['0']]],
  [
    'bloodPressure',
    {},
    ['128', '81'],
    { systolic: 128, diastolic: 81 },
    '128/81',
    [
      ['54', '81'],
      ['120', '201'],
      ['0', '0'],
      ['120', ''],
    ],
  ],
  ['bodyTemperature', { temperatureUnit: 0 }, ['98.6'], 98.6, '98.6 °F', [['90.9'], ['108.1'], ['0'], ['37']]],
  ['bodyTemperature', { temperatureUnit: 1 }, ['37,2'], 98.96, '37.2 °C', [['32.9'], ['42.1'], ['0'], ['98.6']]],
  ['bloodGlucose', { bloodGlucoseUnit: 0 }, ['96'], 96, '96.0 mg/dL', [['400.1'], ['0']]],
  ['bloodGlucose', { bloodGlucoseUnit: 1 }, ['5.5'], 99.1, '5.5 mM', [['25.1'], ['0'], ['96']]],
  ['weight', { weightUnit: 0 }, ['154.5'], 154.5, '154.5 lb', [['801'], ['0'], ['7a']]],
  ['weight', { weightUnit: 1 }, ['70,5'], 155.43, '70.5 kg', [['361'], ['0']]],
])('%s of %j', async (name, record, typed, stored, shown, refused) => {
  const { services, type, updateOne } = open(record);
  for (const entries of refused) {
    const reading = await type(name, ...entries);
    expect(reading.problem?.text).toBeTruthy();
  }
  expect(updateOne).not.toHaveBeenCalled();
  await type(name, ...typed);
  // The exact match also shows that no history is sent with a first reading, since there is no
  // older value to keep.
  expect(updateOne).toHaveBeenCalledExactlyOnceWith('r1', { [name]: stored, dateUpdated: NOW.toISOString() });
  const details = await VitalDetailsViewModel.load(services, name);
  expect([lastText(details), details.chart?.series.length]).toEqual([shown, typed.length]);
});

test('whoever has no unit yet sees and enters metric values, whatever was stored before', async () => {
  keepUnitSettings({ isImperial: false });
  // An entry holds the value that was replaced and the time of the change. The `null` says that
  // nothing came before the first reading, so the chart leaves it out and shows 98.6 °F as 37 and
  // the current 100.4 °F as 38.
  const oldBodyTemperatures = [
    { oldValue: null, dateChanged: minutesAgo(90) },
    { oldValue: 98.6, dateChanged: minutesAgo(60) },
  ];
  const { server, services, type } = open({ bodyTemperature: 100.4, oldBodyTemperatures });
  const details = await VitalDetailsViewModel.load(services, 'bodyTemperature');
  expect([lastText(details), details.chart!.series[0]!.values]).toEqual(['38.0 °C', [37, 38]]);
  const refused = await type('bodyTemperature', '103');
  expect(refused.problem?.text.replace('\u00a0', ' ')).toBe('Please enter a value between 33 and 42 °C');
  await type('bodyTemperature', '٣٩٫٦');
  await type('bloodGlucose', '5,6');
  await type('weight', '70');
  expect(server.martha).toMatchObject({ bodyTemperature: 103.28, bloodGlucose: 100.9, weight: 154.32 });
  keepUnitSettings();
});

test.each([
  ['taken', false, '154.32', 0, 154.32],
  ['refused', true, '70', 1, 154.32],
])(
  '70 kg stay 70 kg while the unit is changed to pounds, which is %s',
  async (_how, isRefused, typed, unit, stored) => {
    const { add, server, updateOne } = open({ weightUnit: 1 });
    const reading = Object.assign(await add('weight'), { entries: ['70'] });
    if (isRefused) updateOne.mockRejectedValueOnce(new RequestError('', 500));
    // Isn't awaited, because the form must show the new unit at once: 70 becomes 154.32. If the
    // server refuses, it goes back to 70 kg.
    const changing = reading.selectUnit(0);
    expect([reading.entries, reading.unit]).toEqual([['154.32'], 0]);
    // Pressing "Add" while the unit is being changed has no effect.
    await reading.onVitalAddedTapped();
    await changing;
    expect([reading.entries, reading.unit]).toEqual([[typed], unit]);
    await reading.onVitalAddedTapped();
    expect(server.martha!.weight).toBe(stored);
  },
);

test('a unit that another device has changed meanwhile doesn’t change the value', async () => {
  const { add, server, services } = open({ weightUnit: 1 });
  const reading = Object.assign(await add('weight'), { entries: ['70'] });
  // Goes past the form, whose entry was typed in kg. The 70 must still be stored as 154.32 lb, not
  // as 70.
  await services.profileService.updateProfile('weightUnit', 0);
  await reading.onVitalAddedTapped();
  expect(server.martha!.weight).toBe(154.32);
});

test('a reading that was typed isn’t left without a question, and once stored it is', async () => {
  const { add, services } = open({});
  const reading = await add('pulseRate');
  expect(reading.hasUnsavedChanges()).toBe(false);
  reading.entries = ['72'];
  expect(reading.hasUnsavedChanges()).toBe(true);
  await reading.onVitalAddedTapped();
  expect(services.viewService.leave).toHaveBeenCalledWith(reading);
});

test.each([70, 72])('within five minutes 72 asks before it overwrites %i', async (pulseRate) => {
  // The last change in the history is when the current value was entered, so that value is 4
  // minutes old. Even an equal 72 asks.
  const { services, type, updateOne } = open({
    pulseRate,
    oldPulseRates: [{ oldValue: 66, dateChanged: minutesAgo(4) }],
  });
  const { showConfirmWithOptions } = services.dialogs;
  vi.mocked(showConfirmWithOptions).mockResolvedValueOnce(false);
  const reading = await type('pulseRate', '72');
  expect(vi.mocked(showConfirmWithOptions).mock.lastCall![0].message).toContain('4 minutes');
  expect([updateOne.mock.calls.length, reading.entries]).toEqual([0, ['72']]);
  await reading.onVitalAddedTapped();
  // The confirmed 72 takes the place of the recent value. The history keeps its single entry,
  // because the overwritten reading isn't moved there.
  expect(services.profileService.current).toMatchObject({ pulseRate: 72, oldPulseRates: [{ oldValue: 66 }] });
});

test('one that another device has just added asks, too', async () => {
  const { add, server, services } = open({
    pulseRate: 70,
    oldPulseRates: [{ oldValue: 66, dateChanged: minutesAgo(90) }],
  });
  const reading = Object.assign(await add('pulseRate'), { entries: ['72'] });
  const before = server.martha!.oldPulseRates!;
  // Changes the server's record behind the form's back. The local copy still has a reading that is
  // 90 minutes old, so the question shows that the press goes by the server's record.
  Object.assign(server.martha!, {
    pulseRate: 81,
    oldPulseRates: [...before, { oldValue: 70, dateChanged: minutesAgo(1) }],
  });
  await reading.onVitalAddedTapped();
  expect(services.dialogs.showConfirmWithOptions).toHaveBeenCalledOnce();
});

test.each([
  [500, texts.offlineModeMessage],
  [401, texts.sessionExpiredError],
])(
  'a save that fails with %i says why, keeps what was typed and leaves the history as it was',
  async (status, message) => {
    const { services, type, updateOne } = open({
      pulseRate: 70,
      oldPulseRates: [{ oldValue: 66, dateChanged: minutesAgo(60) }],
    });
    updateOne.mockRejectedValueOnce(RequestError.of({ status }));
    const reading = await type('pulseRate', '72');
    expect(services.dialogs.showMessage).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ message }));
    expect(services.navigation.navigate).not.toHaveBeenCalled();
    expect(reading.entries).toEqual(['72']);
    expect(services.profileService.current).toMatchObject({ pulseRate: 70, oldPulseRates: [{ oldValue: 66 }] });
    expect(services.profileService.current!.oldPulseRates).toHaveLength(1);
  },
);

test('the same measured again is another reading, and one whose answer was lost is none, however late the next press', async () => {
  const { save, server, services, type, updateOne } = open({
    pulseRate: 72,
    oldPulseRates: [{ oldValue: 66, dateChanged: minutesAgo(90) }],
  });
  // Stores the reading and then fails, like a connection that breaks before the answer arrives.
  updateOne.mockImplementationOnce(async (id, fields) => {
    await save(id, fields);
    throw RequestError.of({ status: 504 });
  });
  const reading = await type('pulseRate', '72');
  expect(services.viewService.leave).not.toHaveBeenCalled();
  // Ten minutes are more than the five in which a reading is overwritten, so that rule can't hide
  // a duplicate.
  await vi.advanceTimersByTimeAsync(600_000);
  await reading.onVitalAddedTapped();
  expect(services.viewService.leave).toHaveBeenCalledOnce();
  // The history has 66 and the earlier 72. A third entry would mean that the second press had
  // added the reading again.
  expect(server.martha!.oldPulseRates).toHaveLength(2);
  expect(services.profileService.current).toEqual(server.martha);
});

/**
 * The entries are a minute apart, from 1000 minutes ago to one minute ago. They cover less than 17
 * hours, so a chart of a year needs the archive for the rest.
 */
const fullHistory = Array.from({ length: 1000 }, (_, place) => ({
  oldValue: 70,
  dateChanged: minutesAgo(1000 - place),
}));

// The choice of a weight unit goes away if the flag forbids it or the edition sets a unit, while a
// missing flag allows it. Body temperature keeps its choice even when the flag is false, and a
// pulse rate has none.
test.each<[VitalName, setting: 0 | null, flag: object | undefined, canChoose: boolean]>([
  ['weight', null, undefined, true],
  ['weight', null, { allowUserToChangeUnits: true }, true],
  ['weight', null, { allowUserToChangeUnits: false }, false],
  ['weight', 0, { allowUserToChangeUnits: true }, false],
  ['bodyTemperature', null, { allowUserToChangeUnits: false }, true],
  ['pulseRate', null, undefined, false],
])('the unit of %s, with %j as the edition’s and the flag %j', async (name, weightUnit, flag, canChoose) => {
  const { services } = open();
  services.user.getFeatureFlag = async () => flag;
  const { featuresConfig } = config;
  config.featuresConfig = { ...featuresConfig, defaultUnits: { ...featuresConfig.defaultUnits, weightUnit } };
  const details = await VitalDetailsViewModel.load(services, name);
  expect(details.canChooseUnit).toBe(canChoose);
  config.featuresConfig = featuresConfig;
});

test('a chart of more readings than the record holds has the archived ones, asked for once', async () => {
  const { readArchive, services } = open({ pulseRate: 70, oldPulseRates: fullHistory });
  // 100 days ago is within the year but outside the month. The value 50 occurs nowhere in the
  // record, so "50 bpm" can only come from the archive.
  readArchive.mockResolvedValue([{ type: 4, date: minutesAgo(100 * 1440), details: { oldValue: 50 } }]);
  const details = await VitalDetailsViewModel.load(services, 'pulseRate', { pulseRate: consts.TIME_PERIOD.YEAR });
  expect([details.isLoading, details.chart]).toEqual([true, undefined]);
  await vi.waitFor(() => expect(details.chart).toBeDefined());
  expect(details.indicators.map(({ text }) => text)).toContain('50\u00a0bpm');
  // The month lies within the year that was already read, so no second request may follow.
  details.onPeriodSelected(consts.TIME_PERIOD.MONTH);
  await vi.waitFor(() => expect(details.isLoading).toBe(false));
  expect(readArchive).toHaveBeenCalledExactlyOnceWith(
    { type: 4, date: { $gt: new Date(2025, 5, 15).toISOString() } },
    { sort: { field: 'date', order: 1 } },
  );
});

test('without the archive the chart shows what there is, and says so', async () => {
  const { readArchive, services } = open({ pulseRate: 70, oldPulseRates: fullHistory });
  readArchive.mockRejectedValueOnce(new RequestError('', 0));
  const details = await VitalDetailsViewModel.load(services, 'pulseRate', { pulseRate: consts.TIME_PERIOD.YEAR });
  await vi.waitFor(() => expect(details.chart).toBeDefined());
  expect([details.isPartial, details.partialText]).toEqual([true, texts.vitalsArchiveOffline]);
});

test('a child is chosen while a parent’s chart loads: the chart is the child’s', async () => {
  const { readArchive, services, state } = open({ pulseRate: 70, oldPulseRates: fullHistory });
  let answer!: (entries: VitalArchiveEntry[]) => void;
  // Keeps the request open until the test calls `answer`, by which time the child is active.
  readArchive.mockImplementationOnce(() => new Promise((resolve) => (answer = resolve)));
  const details = await VitalDetailsViewModel.load(services, 'pulseRate', { pulseRate: consts.TIME_PERIOD.YEAR });
  state.activeId = 'sofie';
  services.profileService.updateProfileObject((await services.profileService.profile())!);
  answer([{ type: 4, date: minutesAgo(100 * 1440), details: { oldValue: 50 } }]);
  await vi.advanceTimersByTimeAsync(1);
  // The single value shows that neither the parent's history nor the late 50 has got into the
  // child's chart.
  expect([lastText(details), details.chart!.series[0]!.values]).toEqual(['90 bpm', [90]]);
});
