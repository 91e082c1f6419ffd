/*
 * Plays the phone, the page and the stored record together on a fake clock, so that minutes of
 * waiting pass at once. The first tests send samples through `samples` and look at the calls of
 * `updateOne`, which writes to the record, and of the health store's `save`. Further down, `play`
 * turns a line of words into steps on a patient whose record outlives the page. The table and the
 * random test use it to compare the history that results.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { calendar } from '../localization';
import { RequestError } from '../shell/requests/request-error';
import { createPatient, minutesAgo, NOW, open } from './played-vitals';

// Tests how vital signs get from the phone's health store into the patient's record, and from the record to the phone.

beforeEach(() => {
  vi.useFakeTimers({ now: NOW });
});
afterEach(() => vi.useRealTimers());

test('a value entered here goes to the health store, and its echo changes nothing', async () => {
  const { healthStore, samples, services, type, updateOne } = open({ weightUnit: 1 });
  // Asks twice at the same time, as two screens might. The phone must be asked for access just
  // once.
  await Promise.all([services.healthKitBridge.requestPermissions(), services.healthKitBridge.requestPermissions()]);
  expect(healthStore.requestAccess).toHaveBeenCalledOnce();
  await type('weight', '70');
  // 70 kg × 2.20462 = 154.323 pounds, rounded to two decimals.
  expect(healthStore.save).toHaveBeenCalledWith(
    { type: 'HKQuantityTypeIdentifierBodyMass', unit: 'lb', amount: 154.32 },
    NOW,
  );
  // Ignored, because it arrives right after the application has written a weight.
  samples.BodyMass!(154.5);
  await vi.advanceTimersByTimeAsync(600);
  // The typed 70 kg are 154.32 pounds. If the phone reports them later with more digits, they must not be stored a
  // second time.
  samples.BodyMass!(154.3204);
  await vi.advanceTimersByTimeAsync(1);
  expect([updateOne.mock.calls.length, healthStore.save.mock.calls.length]).toEqual([1, 1]);
});

test('of a blood pressure that is corrected at once only the last one is written', async () => {
  const { healthStore, services, type } = open();
  await services.healthKitBridge.requestPermissions();
  await type('bloodPressure', '182', '80');
  // The correction comes five seconds after the first value, which must not have gone to the phone
  // by then. Ten seconds later just the pair 128/80 has been written.
  await vi.advanceTimersByTimeAsync(5000);
  await type('bloodPressure', '128', '80');
  await vi.advanceTimersByTimeAsync(10_000);
  expect(healthStore.savePressure.mock.calls).toMatchObject([[{ amount: 128 }, { amount: 80 }, expect.any(Date)]]);
});

test('a new value of the health store is stored once, however often it is told', async () => {
  const { healthStore, samples, services, updateOne } = open({
    weight: 150,
    oldWeights: [{ oldValue: 148, dateChanged: minutesAgo(600) }],
  });
  await services.healthKitBridge.requestPermissions();
  const changed = vi.fn();
  services.healthKitBridge.bind('hkValueChanged', changed);
  // The same sample is told twice, and 154.3246 is stored once, as 154.32.
  samples.BodyMass!(154.3246);
  samples.BodyMass!(154.3246);
  // The phone sends the two halves of a blood pressure as separate samples. They must be stored
  // together, in one write.
  samples.BloodPressureSystolic!(128);
  samples.BloodPressureDiastolic!(81);
  await vi.advanceTimersByTimeAsync(2000);
  // Leaves out `dateUpdated`, which isn't what is compared here. The order of the writes does
  // count in this comparison.
  expect(updateOne.mock.calls.map(([, { dateUpdated, ...fields }]) => fields)).toEqual([
    { bloodPressure: { systolic: 128, diastolic: 81 } },
    { weight: 154.32 },
  ]);
  // The weight that was current, 150, moves to the end of the history, behind the older 148.
  expect(services.profileService.current!.oldWeights).toMatchObject([{ oldValue: 148 }, { oldValue: 150 }]);
  expect(changed.mock.calls[1]).toEqual([{ key: 'weight', value: 154.32 }]);
  // What came from the phone must not be sent back to it.
  expect(healthStore.save).not.toHaveBeenCalled();
});

test('values of the health store are the account holder’s alone', async () => {
  const { healthStore, samples, services, state, type, updateOne } = open();
  await services.healthKitBridge.requestPermissions();
  // From here on another person's profile is shown, while the phone still measures the account
  // holder.
  state.activeId = 'sofie';
  await services.profileService.profile();
  samples.HeartRate!(64);
  await vi.advanceTimersByTimeAsync(1);
  expect(updateOne).not.toHaveBeenCalled();
  await type('pulseRate', '96');
  // The typed value goes to the record `r2` of the person shown, and nothing is saved on the
  // phone.
  expect([updateOne.mock.lastCall![0], healthStore.save.mock.calls.length]).toEqual(['r2', 0]);
});

test('what the service refuses is put back, and stored when the connection is there again', async () => {
  const { samples, services, updateOne } = open({ pulseRate: 70, oldPulseRates: [] });
  await services.healthKitBridge.requestPermissions();
  const changed = vi.fn();
  services.healthKitBridge.bind('hkValueChanged', changed);
  // Refuses one write. The next call reaches the usual implementation again.
  updateOne.mockRejectedValueOnce(new RequestError('', 502));
  samples.HeartRate!(64);
  await vi.advanceTimersByTimeAsync(2000);
  expect(services.profileService.current).toMatchObject({ pulseRate: 70, oldPulseRates: [] });
  // Listeners hear of the new value at once, and of the former one when the write has failed: 64,
  // then 70.
  expect(changed.mock.calls.map(([{ value }]) => value)).toEqual([64, 70]);
  // Tells the services that the application is running again, which makes them repeat the failed
  // write. This time 70 moves into the history.
  services.appState.trigger('running', {});
  await vi.advanceTimersByTimeAsync(2000);
  expect(services.profileService.current).toMatchObject({ pulseRate: 64, oldPulseRates: [{ oldValue: 70 }] });
});

// `minutes` shifts the last change of the record, which is 90 minutes old without it. With 60 the
// change is 30 minutes old and newer than the sample of 60 minutes ago, so 72 stays. With 0 it is
// older than the sample, so 70.5 is taken.
test.each([
  ['another device has changed since', 60, 72],
  ['nobody has changed since', 0, 70.5],
])('a height of the phone that %s', async (_what, minutes, height) => {
  const { samples, server, services } = open({ height: 72, dateUpdated: minutesAgo(90 - minutes) });
  await services.healthKitBridge.requestPermissions();
  samples.Height!(70.5, new Date(minutesAgo(60)));
  await vi.advanceTimersByTimeAsync(2000);
  expect(server.martha).toMatchObject({ height });
});

function play(isDated: boolean) {
  // Created outside the page, so the record survives when a step closes the page and another opens
  // a new one. Both histories begin with an entry without a value, which is cut off in the result.
  const patient = createPatient({
    pulseRate: 70,
    oldPulseRates: [{ oldValue: null, dateChanged: minutesAgo(90) }],
    bloodPressure: { systolic: 128, diastolic: 81 },
    oldBloodPressures: [{ dateChanged: minutesAgo(90) }],
  });
  /** newest sample of each type, which the health store sends at each start */
  const newest: Record<string, [value: number, date: Date]> = {};
  // Undefined while the application is closed. The phone goes on measuring then, and `tell` simply
  // reaches nobody.
  let page: ReturnType<typeof open> | undefined;
  const tell = (type: string) => {
    const [value, date] = newest[type]!;
    // `isDated` decides whether the page learns the date of a sample or has to do without it.
    page?.samples[type]?.(value, isDated ? date : undefined);
  };
  const hold = (type: string, value: string, date: Date) => {
    // An older sample doesn't replace a newer one, and of two with the same date the later call
    // wins. Since `tell` sends what is held here, measuring an older value only repeats the newer
    // one.
    if (!newest[type] || newest[type][1] <= date) newest[type] = [Number(value), date];
  };
  const measure = (type: string, value: string, date = new Date()) => {
    hold(type, value, date);
    tell(type);
  };
  const steps: Record<string, (values: string[], date?: Date) => unknown> = {
    async start() {
      page = open({}, patient);
      await page.services.profileService.profile();
      await page.services.healthKitBridge.requestPermissions();
      // Sends the newest samples once access is granted. Values measured while the application was
      // closed arrive in this way.
      Object.keys(newest).forEach(tell);
    },
    close() {
      // The services of the closed page still have timers on the fake clock. Without a line they
      // can't write to the record any more.
      page!.state.isOnLine = false;
      page = undefined;
    },
    lost: () => (page!.state.isOnLine = false),
    back() {
      // The line must be there before the event, because the event sets off the repeated writes.
      page!.state.isOnLine = true;
      page!.services.appState.trigger('running', {});
    },
    refused: () => page!.updateOne.mockRejectedValueOnce(new RequestError('', 502)),
    unanswered: () =>
      page!.updateOne.mockImplementationOnce(async (id, fields) => {
        // Stores the fields first and fails afterwards. The page takes the write for lost,
        // although the record already has it, and must not add the value a second time.
        await patient.save(id, fields);
        throw new RequestError('', 0);
      }),
    async show([id]) {
      const { services, state } = page!;
      // The id has to change before the profile is asked for, so that the right person's record is
      // loaded and shown.
      state.activeId = id!;
      services.profileService.updateProfileObject((await services.profileService.profile())!);
    },
    watch: ([pulse]) => measure('HeartRate', pulse!),
    systolic: ([value]) => measure('BloodPressureSystolic', value!),
    diastolic: ([value]) => measure('BloodPressureDiastolic', value!),
    // The default date is taken once per call, so both halves of a reading carry the same time.
    cuff([systolic, diastolic], date = new Date()) {
      measure('BloodPressureSystolic', systolic!, date);
      measure('BloodPressureDiastolic', diastolic!, date);
    },
    /** Sends a reading of a blood-pressure cuff whose clock is an hour ahead, because it still shows summer time in
     *  winter. */
    summerCuff: (values) => steps.cuff!(values, new Date(Date.now() + 3_600_000)),
    /** Deletes all samples on the phone. */
    deleted() {
      // Empties the object in place, because the other functions hold on to it.
      for (const type of Object.keys(newest)) delete newest[type];
    },
    old: ([pulse]) => measure('HeartRate', pulse!, new Date(Date.now() - 400 * 86_400_000)),
    async typed(values) {
      // Two values are a blood pressure, one is a pulse.
      const types = values[1] ? ['BloodPressureSystolic', 'BloodPressureDiastolic'] : ['HeartRate'];
      await page!.type(values[1] ? 'bloodPressure' : 'pulseRate', ...values);
      // The phone's health store rounds the time of a sample up to a full second.
      const date = new Date(Math.ceil(Date.now() / 1000) * 1000);
      // Holds the samples without telling the page, which has just written them itself. It hears
      // of them at the next start, when they must not count as new.
      for (const [index, type] of types.entries()) hold(type, values[index]!, date);
    },
    // Writes to the record directly, past the page, as another device would.
    elsewhere: ([pulse]) => patient.save('r1', { pulseRate: Number(pulse), dateUpdated: new Date().toISOString() }),
    async minutes([count]) {
      // Goes forward minute by minute and updates the calendar after each, so that whatever
      // depends on it gets its turn in between.
      for (let minute = 0; minute < Number(count); minute++) {
        await vi.advanceTimersByTimeAsync(60_000);
        calendar.update();
      }
    },
  };
  /** Runs the steps and returns the values in the record, the newest last. */
  return async (way: string) => {
    for (const step of way.split(', ')) {
      // `cuff 182/108` becomes the step `cuff` with the values `182` and `108`. A step without
      // values gets one empty text, which it ignores.
      const [word, values = ''] = step.split(' ');
      await steps[word!]!(values.split('/'));
      // Waits longer after a typed value. A value that the phone sends right after it would count as a copy of the
      // typed one.
      await vi.advanceTimersByTimeAsync(word === 'typed' ? 1000 : 100);
    }
    // Reads what the server holds for the account holder, not what the screen shows. Each history
    // is joined with the current value: a pulse history of `null` and 70 with a current 64 becomes
    // `70 64` once the first entry is cut off.
    const { bloodPressure, oldBloodPressures = [], oldPulseRates = [], pulseRate } = patient.server.martha!;
    const pressures = oldBloodPressures.map(({ oldDiastolic, oldSystolic }) => `${oldSystolic}/${oldDiastolic}`);
    return {
      pulses: [...oldPulseRates.map(({ oldValue }) => oldValue), pulseRate].slice(1).join(' '),
      pressures: [...pressures, `${bloodPressure!.systolic}/${bloodPressure!.diastolic}`].slice(1).join(' '),
    };
  };
}

// Each row has a name, the steps, and the expected pulses and blood pressures, the newest last. In
// the first row two pressures and two pulses are measured without a line. Only 131/84 and 64 get
// into the record, behind the values it began with.
test.each([
  [
    'the last of a day without a line',
    'start, lost, cuff 182/108, watch 88, minutes 9, cuff 131/84, watch 64, back',
    '70 64',
    '128/81 131/84',
  ],
  ['both of two in a row', 'start, cuff 182/108, minutes 1, cuff 131/84', '70', '128/81 131/84'],
  ['one that is refused', 'start, refused, cuff 171/101', '70', '128/81 171/101'],
  ['one whose answer is lost', 'start, unanswered, cuff 171/101', '70', '128/81 171/101'],
  [
    'one before the application is closed',
    'start, cuff 171/101, watch 95, watch 58, close, minutes 9, start',
    '70 58',
    '128/81 171/101',
  ],
  [
    'one before the child is shown',
    'start, lost, cuff 171/101, show sofie, back, minutes 9, show martha',
    '70',
    '128/81 171/101',
  ],
  [
    'none while the child is shown',
    'start, show sofie, cuff 99/61, watch 120, minutes 9, show martha, close, start',
    '70',
    '128/81',
  ],
  ['no half of a pair', 'start, systolic 171, minutes 9, diastolic 101', '70', '128/81'],
  ['what was typed after it', 'start, lost, watch 118, minutes 9, back, typed 66', '70 66', '128/81'],
  [
    'what was typed before it, too',
    'start, typed 66, typed 171/101, minutes 1, watch 118, cuff 124/80',
    '70 66 118',
    '128/81 171/101 124/80',
  ],
  ['what was corrected meanwhile', 'start, typed 66, minutes 1, watch 118, minutes 1, typed 65', '70 65', '128/81'],
  ['what was typed on another device', 'start, lost, watch 118, minutes 9, elsewhere 66, back', '70 66', '128/81'],
  [
    'what another device corrects, also after the next start',
    'start, typed 67, minutes 1, typed 66, typed 171/101, minutes 1, elsewhere 65, close, start',
    '70 65',
    '128/81 171/101',
  ],
  ['what another device says later', 'start, typed 66, close, minutes 9, elsewhere 65, start', '70 66 65', '128/81'],
  [
    'what was typed after a cuff whose clock is ahead',
    'start, summerCuff 171/101, minutes 9, typed 131/84, minutes 9, close, start',
    '70',
    '128/81 171/101 131/84',
  ],
  [
    'what a cuff measures once its clock is right',
    'start, summerCuff 171/101, deleted, minutes 9, cuff 131/84',
    '70',
    '128/81 171/101 131/84',
  ],
  [
    'the same of another phone once',
    'start, lost, watch 99, minutes 9, elsewhere 99, minutes 9, back',
    '70 99',
    '128/81',
  ],
])('the record has %s', async (_what, way, pulses, pressures) => {
  // The result must be the same whether the phone gives dates or not. The twelve minutes at the
  // end leave time for writes that are put off.
  for (const isDated of [true, false]) {
    const records = await play(isDated)(`${way}, minutes 12`);
    expect(records, isDated ? 'dated' : 'undated').toEqual({ pulses, pressures });
  }
});

test('what is typed on a slow line stays on the screen and in the history, whatever is measured meanwhile', async () => {
  const { samples, save, services, updateOne } = open({ pulseRate: 70, oldPulseRates: [] });
  await services.healthKitBridge.requestPermissions();
  await services.profileService.profile();
  // Delays only the first write, by six seconds. The sample and the reload below fall into that
  // time.
  updateOne.mockImplementationOnce(async (id, fields) => {
    await new Promise((resolve) => setTimeout(resolve, 6000));
    return save(id, fields);
  });
  const saving = services.profileService.updateProfile('pulseRate', 66, true);
  await vi.advanceTimersByTimeAsync(1000);
  samples.HeartRate!(118);
  // Reloads the record while the new value is still being saved, as other screens may do.
  await services.profileService.getProfileFromServer();
  // The server still has 70 and the phone says 118, but the typed 66 stays in view until it is
  // saved.
  expect(services.profileService.current).toMatchObject({ pulseRate: 66 });
  // One second and these five make up the six seconds of the delayed write.
  await vi.advanceTimersByTimeAsync(5000);
  await saving;
  await vi.advanceTimersByTimeAsync(300_000);
  calendar.update();
  await vi.advanceTimersByTimeAsync(2000);
  // The measured 118 is stored after the typed value, so 66 appears in the history and isn't
  // skipped.
  expect(services.profileService.current).toMatchObject({
    pulseRate: 118,
    oldPulseRates: [{ oldValue: 70 }, { oldValue: 66 }],
  });
});

test('what was measured a year ago isn’t today’s', async () => {
  // The old sample is the only one on the phone, so it is sent when measured and again at the next
  // start. The record must refuse it both times.
  expect(await play(true)('start, old 90, minutes 9, close, start, minutes 9')).toMatchObject({ pulses: '70' });
  // After the deletion the old sample is the newest one the phone has, but the record already
  // knows a later value.
  expect(await play(true)('start, watch 64, minutes 9, deleted, old 90, minutes 9')).toMatchObject({ pulses: '70 64' });
});

/**
 * Can be raised through the environment for a longer search.
 */
const RUNS = Number(process.env.RUNS ?? 100);

/** Returns a generator of pseudo-random numbers below a limit. The same `seed` always gives the same numbers. */
function numbers(seed: number) {
  let last = seed;
  return (below: number) => {
    // The product stays below 2^53, so the numbers are exact. The seed must not be 0, or all
    // results would be 0. A seed of 7919 gives 382,258,049 first, and with a limit of 13 that is
    // 4.
    last = (last * 48_271) % 2_147_483_647;
    return last % below;
  };
}

test('in any order the record ends with the newest of each kind, and with no pair that nobody measured', async () => {
  for (let run = 1; run <= RUNS; run++) {
    // The previous run has moved the clock on, and each run should begin at the same time.
    vi.setSystemTime(NOW);
    const random = numbers(run * 7919);
    const go = play(true);
    const way = ['start'];
    // The newest value of each kind that the record must end with. It is updated along with the
    // steps.
    const last = { pulses: '70', pressures: '128/81' };
    // Follows the state of the page, so that no step is chosen that is impossible at that moment,
    // such as typing while the application is closed.
    let [isOpen, hasLine, isChild] = [true, true, false];
    // Each value occurs in one step only, so a value in the record can be traced back to it. The
    // lower half is 40 less: 101 gives 101/61.
    for (let value = 101; value < 120; value++) {
      // 0 to 2 is a pulse and 3 to 5 a blood pressure. 6 to 11 are the other events, if the state
      // permits them. In all remaining cases some minutes pass, from 0 to 6.
      const step = random(13);
      const pair = `${value}/${value - 40}`;
      if (step < 3) way.push(`watch ${value}`);
      else if (step < 6) way.push(`cuff ${pair}`);
      else if (step === 6 && isOpen && hasLine && !isChild) way.push(`typed ${value}`);
      else if (step === 7 && isOpen && hasLine && !isChild) way.push(`typed ${pair}`);
      else if (step === 8) {
        way.push(isOpen ? 'close' : 'start');
        // A new page starts with a line and with the account holder shown, whatever was the case
        // before.
        [isOpen, hasLine, isChild] = [!isOpen, true, false];
      } else if (step === 9 && isOpen) {
        way.push(hasLine ? 'lost' : 'back');
        hasLine = !hasLine;
      } else if (step === 10 && isOpen && hasLine) {
        way.push(isChild ? 'show martha' : 'show sofie');
        isChild = !isChild;
      } else if (step === 11 && isOpen && hasLine && !isChild) {
        way.push(random(2) ? 'refused' : 'unanswered', `watch ${value}`, 'minutes 7');
        // Set by hand, because the last step is now `minutes 7`, in which the check below finds no
        // reading.
        last.pulses = String(value);
      } else way.push(`minutes ${random(7)}`);
      const isOurs = !isChild && /watch|cuff|typed/.test(way.at(-1)!);
      // The slash tells the kinds apart: `cuff 105/65` sets the pressures, `watch 103` the pulses.
      // Readings count even without a line or while the application is closed, because the phone
      // keeps the newest.
      if (isOurs) last[way.at(-1)!.includes('/') ? 'pressures' : 'pulses'] = way.at(-1)!.split(' ')[1]!;
    }
    if (!isOpen) way.push('start');
    // Ends each run in the same state: open, with a line, the account holder shown, and enough
    // time for late writes.
    const { pressures, pulses } = await go([...way, 'back', 'show martha', 'minutes 12'].join(', '));
    const text = way.join(', ');
    expect([pulses.split(' ').at(-1), pressures.split(' ').at(-1)], text).toEqual([last.pulses, last.pressures]);
    // A stored pair has to appear in the steps as it stands. Halves of two readings, such as
    // 105/66, would not be found there.
    for (const pressure of pressures.split(' ').slice(1)) expect(text).toContain(pressure);
  }
}, 600_000);
