import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { calendar } from '../../../localization';
import type { Treatment, TreatmentItem, TreatmentRecurrence } from '../../model/treatment';
import { TreatmentRepeatViewModel } from '../../treatments/creator/treatment-repeat-view-model';
import { dice } from './dice';
import { type Place, PlayedDevice, PlayedService } from './played-device';
import { PlayedPlan } from './played-plan';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;
const HOME = 'Europe/Sofia';
const PLACES: Place[] = [HOME, 'America/New_York', 'Europe/Istanbul', 'Pacific/Auckland'];
/** Seed of the first simulation. After a failure, `SEED=123 npx vitest run simulation` repeats only that simulation. */
const FIRST = Number(process.env.SEED ?? 1);
const RUNS = Number(process.env.RUNS ?? (process.env.SEED ? 1 : 60));
const STEPS = 40;

const [short, two] = ['short', '2-digit'] as const;
const atHome = new Intl.DateTimeFormat('en-GB', {
  timeZone: HOME,
  weekday: short,
  day: 'numeric',
  month: short,
  hour: two,
  minute: two,
});

/** Returns the stored item as text, to debug a single simulation. */
function stateOf({ pastTimes = [], recurrence, scheduledTimes = [] }: TreatmentItem): string {
  const { endAfter, endBy, rangeType, weeklyDays } = recurrence as TreatmentRecurrence;
  const say = (times: string[]) => times.map((time) => atHome.format(new Date(time))).join(', ');
  const answers = pastTimes.slice(-5).map(({ assignedDate }) => assignedDate);
  return `    from ${say(scheduledTimes)} on ${weeklyDays}; ${rangeType}: ${endAfter}, ${endBy}; ${pastTimes.length} answers: ${say(answers)}`;
}

/** Simulates some weeks with one medicine, a phone and a computer. */
class Life {
  readonly steps: string[] = [];
  readonly #roll: (sides: number) => number;
  readonly #service: PlayedService;
  /** true: all doses are planned at full hours, such as 8:00, as most patients enter them */
  readonly #isRound: boolean;
  readonly #plan: PlayedPlan;
  readonly #devices: PlayedDevice[];
  readonly #reader: PlayedDevice;
  readonly #minutes = new Set<number>();
  /** Hour that `#newHour` has chosen last. `#plan` doesn't know it until the form is saved. */
  #newest?: number;
  readonly #kind: 'course' | 'weekly' | 'traveller';

  constructor(seed: number) {
    this.#roll = dice(seed);
    this.#kind = (['course', 'weekly', 'traveller'] as const)[this.#roll(3)]!;
    const season = this.#roll(3);
    // In Europe, clocks go forward two weeks after the first date, and back two weeks after the second one.
    const start = Date.parse(['2030-03-18', '2030-10-14', '2030-04-08'][season]!) + this.#roll(DAY);
    // Tablets are planned at full hours only in runs without flights and clock changes. After a flight, a clock change
    // can shift a dose by an hour or two. At full hours, the shifted dose could then have the time of another tablet,
    // and the test couldn't tell the two apart.
    this.#isRound = season === 2 && this.#kind !== 'traveller';
    this.#plan = new PlayedPlan(this.#isRound);
    const date = new Date(start).toISOString();
    const times = { dateCreated: date, dateUpdated: date };
    const item = { _id: 'i1', name: 'Tablets', isActive: true, type: 1, ...times, scheduledTimes: [], pastTimes: [] };
    const of = { _id: 't1', conditionId: 'c1', conditionName: 'Flu', conditionDateCreated: date, isActive: true };
    this.#service = new PlayedService(start, { ...of, ...times, items: [item] } as Treatment);
    this.#devices = ['phone', 'computer'].map((name) => new PlayedDevice(name, HOME, this.#service));
    this.#reader = new PlayedDevice('a new page', HOME, this.#service);
  }

  async live(): Promise<void> {
    for (const device of [...this.#devices, this.#reader]) await device.open();
    await this.#prescribe();
    for (let step = 0; step < STEPS; step++) {
      const device = this.#one(this.#devices);
      const change = this.#one([
        this.#answer,
        this.#answer,
        this.#answer,
        this.#answer,
        this.#skipAhead,
        this.#pass,
        this.#pass,
        this.#pass,
        this.#changeHours,
        this.#changeDays,
        this.#changeEnd,
        this.#pause,
        this.#fly,
        this.#refresh,
        this.#wait,
        this.#setClock,
      ]);
      await change(device);
      await this.#check(device);
    }
    if (this.#plan.times !== Number.POSITIVE_INFINITY) await this.#finish();
  }

  async #finish(): Promise<void> {
    const [device] = this.#devices as [PlayedDevice];
    this.#note('takes the rest');
    const count = () => this.#service.item.pastTimes!.filter(({ isSkipped }) => !isSkipped).length;
    const all = count() + this.#plan.open(this.#service.now + 400 * DAY).length;
    for (let isOver = false; !isOver; this.#service.now += this.#roll(2 * DAY)) {
      isOver = !this.#plan.open(this.#service.now + 40 * DAY).length;
      await device.refresh();
      for (const time of (await device.asked()).filter((due) => due <= this.#service.now)) {
        await device.answer(time, false);
        this.#plan.answer(time, false, this.#service.now);
      }
      if (!isOver && !this.#roll(6) && this.#minutes.size < 50) await this.#changeHours(device, 'move');
      if (!isOver && !this.#roll(6)) await this.#changeDays(device);
      await this.#check(device);
    }
    expect(count(), 'doses in all').toBe(all);
  }

  end(): void {
    for (const device of [...this.#devices, this.#reader]) device.close();
  }

  #one<Item>(items: readonly Item[]): Item {
    return items[this.#roll(items.length)]!;
  }

  #note(text: string): void {
    this.steps.push(`${atHome.format(this.#service.now)}: ${text}`);
  }

  #newHour(): Date {
    if (this.#isRound) {
      const hours = Array.from({ length: 17 }, (_, hour) => new Date(calendar.now().setHours(6 + hour, 0, 0, 0)));
      const isFree = (hour: Date) => !this.#plan.at(hour.getTime()) && hour.getHours() !== this.#newest;
      const hour = this.#one(hours.filter(isFree));
      this.#newest = hour.getHours();
      return hour;
    }
    // Each medicine is planned at a different minute of the hour, because `#plan` tells the medicines apart by it.
    let minute = this.#roll(60);
    while (this.#minutes.has(minute)) minute = (minute + 1) % 60;
    this.#minutes.add(minute);
    const date = calendar.now();
    date.setHours(6 + this.#roll(17), minute, 0, 0);
    return date;
  }

  /** Chooses other week days, mostly one or two. */
  #newDays(repeat: TreatmentRepeatViewModel): number[] {
    const days = new Set(Array.from({ length: 1 + this.#roll(1 + this.#roll(4)) }, () => this.#roll(7)));
    const others = [...repeat.weeklyDays].filter((day) => !days.has(day));
    for (const day of days) if (!repeat.weeklyDays.includes(day)) repeat.toggleDay(day);
    for (const day of others) repeat.toggleDay(day);
    return [...repeat.weeklyDays];
  }

  /** Sets the first dates of the medicine, as the patient does after a press on "Set dates". */
  async #prescribe(): Promise<void> {
    const [device] = this.#devices as [PlayedDevice];
    await device.openForm();
    await device.use(() => {
      const form = device.form!;
      const repeat = new TreatmentRepeatViewModel(form);
      form.treatmentDateType = 2;
      const isWeekly = this.#kind === 'weekly';
      if (isWeekly) repeat.patternType = 2;
      const weekDays = isWeekly ? this.#newDays(repeat) : undefined;
      const count = 1 + this.#roll(isWeekly ? 2 : 4);
      for (let index = 0; index < count; index++) {
        if (index) repeat.addScheduledTime();
        const hour = this.#newHour();
        repeat.setScheduledTime(index, hour);
        this.#plan.add(hour.getTime(), weekDays);
      }
      if (this.#kind === 'traveller' || (isWeekly && !this.#roll(3))) {
        form.setRangeType(2);
        form.setEndBy(new Date(calendar.now().getTime() + 300 * DAY));
      } else {
        form.setEndAfter('0');
        form.onDone();
        expect(device.form, 'a course of no day is refused').toBeDefined();
        this.#plan.times = 2 + this.#roll(12);
        form.setEndAfter(String(this.#plan.times));
      }
      this.#note(`${device.name}: ${form.getRecurrenceText()}, ${this.#plan.times} times`);
    });
    expect(await device.saveForm()).toBe(true);
    for (const other of this.#devices) await other.refresh();
  }

  readonly #pass = async (): Promise<void> => {
    this.#service.now += 1 + this.#roll(this.#roll(4) ? 9 * HOUR : 40 * HOUR);
  };

  readonly #refresh = async (device: PlayedDevice): Promise<void> => {
    this.#note(`${device.name} comes back`);
    await device.refresh();
  };

  readonly #answer = async (device: PlayedDevice): Promise<void> => {
    const first = async () => (await device.asked()).sort((one, other) => one - other)[0];
    let time = await first();
    if (device.age > Number(!this.#isRound) || (time && this.#plan.isOnOtherDay(time))) {
      await device.refresh();
      time = await first();
    }
    if (!time || time > this.#service.now) return;
    const isSkipped = !this.#roll(4);
    this.#service.fate = this.#one(['stored', 'stored', 'stored', 'lost', 'away']);
    const text = `${device.name}: ${isSkipped ? 'skip' : 'take'} ${atHome.format(time)}, ${this.#service.fate}`;
    this.#note(text);
    const wasTaken = this.#plan.isTaken(time);
    device.said.length = 0;
    await device.answer(time, isSkipped);
    this.#plan.answer(time, isSkipped, this.#service.now);
    if (this.#service.fate !== 'stored') this.#service.fate = 'stored';
    if (isSkipped && wasTaken) expect(device.said, 'the patient reads that it was taken').toHaveLength(1);
    await device.wait();
  };

  readonly #skipAhead = async (device: PlayedDevice): Promise<void> => {
    if (this.#kind === 'traveller') return;
    await device.refresh();
    const midnight = await device.use(() => new Date(calendar.now()).setHours(0, 0, 0, 0));
    const start = midnight + (this.#kind === 'course' ? this.#roll(3) : -3) * DAY;
    const end = Math.max(start, midnight) + (1 + this.#roll(4)) * DAY;
    for (const time of (await device.asked()).filter((due) => due >= start && due < end)) {
      this.#note(`${device.name}: skip ${atHome.format(time)}`);
      await device.answer(time, true);
      this.#plan.answer(time, true, this.#service.now);
    }
  };

  /** Sets a later "Start date", some weeks ahead. */
  readonly #pause = async (device: PlayedDevice): Promise<void> => {
    if (this.#plan.times !== Number.POSITIVE_INFINITY) return;
    await this.#change(device, () => {
      // The new start date is at least 12 days ahead, because the longest regular interval between two doses is
      // shorter. With an earlier date, the application couldn't tell at the next change whether the patient has chosen
      // a pause, or the schedule just goes on with its next regular dose.
      const start = Math.max(calendar.now().getTime(), this.#plan.latest) + (12 + this.#roll(14)) * DAY;
      device.form!.setStartDate(new Date(start));
      this.#note(`not before ${atHome.format(start)}`);
      return (midnight) => this.#plan.pause(new Date(start).setHours(0, 0, 0, 0), midnight);
    });
  };

  /** Presses "Done", and once more if the connection was lost. */
  async #save(device: PlayedDevice, isChangedElsewhere: boolean): Promise<void> {
    const fate = this.#one(['stored', 'stored', 'lost', 'dying', 'away'] as const);
    this.#service.fate = fate;
    device.said.length = 0;
    if (!(await device.saveForm())) {
      this.#note(`${device.name}: "Done" again, ${fate}`);
      this.#service.isDown = false;
      expect(await device.saveForm(), 'it is stored at the second press').toBe(true);
    }
    this.#service.fate = 'stored';
    const questions = device.said.filter((text) => text.includes('another device'));
    expect(questions.length > 0, 'asks what another device has changed, and nothing else').toBe(isChangedElsewhere);
  }

  async #change(
    device: PlayedDevice,
    enter: () => ((midnight: number, shown: readonly number[]) => void) | undefined,
    isChangedElsewhere = false,
  ): Promise<void> {
    await device.refresh();
    await device.openForm();
    const midnight = await device.use(() => new Date(calendar.now()).setHours(0, 0, 0, 0));
    const before = await device.later();
    const hours = this.#plan.tablets.length;
    const change = await device.use(() => {
      const { isEndAfter, recurrence } = device.form!;
      const times = isEndAfter ? recurrence.endAfter : Number.POSITIVE_INFINITY;
      expect(times, 'the form says how often it is in all').toBe(this.#plan.times);
      return enter();
    });
    if (change) {
      this.#note(
        `${device.name}: ${await device.use(() => device.form!.getRecurrenceText())}, ${device.form!.recurrence.endAfter} times`,
      );
      if (isChangedElsewhere) await this.#changeElsewhere(device);
      await this.#save(device, isChangedElsewhere);
      await device.refresh();
      const shown = await device.later();
      await device.use(() => change(midnight, shown));
      if (Math.max(hours, this.#plan.tablets.length) === 1) this.#checkDistance(midnight, before, shown);
    }
    device.form = undefined;
  }

  /** Checks that a change leaves at least half a day between two doses. Called only if there is one dose a day. */
  #checkDistance(midnight: number, ...lists: number[][]): void {
    const [before, after] = lists.map((times) => Math.min(...times.filter((time) => time >= midnight))) as [
      number,
      number,
    ];
    // Nothing to check if the next dose doesn't come earlier than before, or was overdue already.
    if (after >= before || before <= this.#service.now) return;
    expect(after - this.#plan.takenLate, 'time since the last one was really taken').toBeGreaterThanOrEqual(DAY / 2);
  }

  /** On the other device, changes the hour at which the medicine is taken, while the form is open on `device`. Called
   *  only if there is one dose a day. */
  async #changeElsewhere(device: PlayedDevice): Promise<void> {
    const other = this.#devices.find((one) => one !== device)!;
    await other.refresh();
    await other.openForm();
    await other.use(() => {
      const hour = this.#newHour();
      new TreatmentRepeatViewModel(other.form!).setScheduledTime(0, hour);
      this.#plan.move(this.#plan.tablets[0]!.id, hour.getTime(), new Date(hour).setHours(0, 0, 0, 0), []);
      this.#note(`${other.name}, meanwhile: ${other.form!.getRecurrenceText()}`);
    });
    await other.saveForm();
  }

  readonly #changeHours = async (
    device: PlayedDevice,
    what = this.#one(['move', 'move', 'add', 'remove'] as const),
  ): Promise<void> => {
    const { length } = this.#plan.tablets;
    if (what === 'remove' && length < 2) return;
    if (what === 'add' && length > (this.#kind === 'weekly' ? 1 : 4)) return;
    const enter = () => {
      const form = device.form!;
      const repeat = new TreatmentRepeatViewModel(form);
      const index = this.#roll(length);
      const { id } = this.#plan.at(new Date(form.recurrenceTimes[index]!.date).getTime());
      if (what === 'remove') {
        repeat.deleteScheduleTime(index);
        return (midnight: number) => this.#plan.remove(id, midnight);
      }
      const hour = this.#newHour();
      // Doesn't move a tablet to the time of an answered dose, because `#plan` couldn't tell the two doses apart.
      if (what === 'move' && length > 1 && this.#plan.isAnswered(hour.getTime())) return undefined;
      if (what === 'add') repeat.addScheduledTime();
      repeat.setScheduledTime(what === 'add' ? length : index, hour);
      return (midnight: number, shown: readonly number[]) =>
        what === 'add'
          ? this.#plan.more(hour.getTime(), midnight)
          : this.#plan.move(id, hour.getTime(), midnight, shown);
    };
    await this.#change(device, enter, what === 'move' && length === 1 && !this.#roll(3));
  };

  readonly #changeDays = async (device: PlayedDevice): Promise<void> => {
    if (this.#kind !== 'weekly') return;
    await this.#change(device, () => {
      const before = [...device.form!.recurrence.weeklyDays];
      const days = this.#newDays(new TreatmentRepeatViewModel(device.form!));
      if (String(days) === String(before)) return undefined;
      return (midnight, shown) => this.#plan.moveDays(days, midnight, shown);
    });
  };

  /** Changes the number of days of the course. The course may be over already. */
  readonly #changeEnd = async (device: PlayedDevice): Promise<void> => {
    const { times } = this.#plan;
    if (times === Number.POSITIVE_INFINITY) return;
    const wanted = times - 2 + this.#roll(8);
    const midnight = await device.use(() => new Date(calendar.now()).setHours(0, 0, 0, 0));
    // Doesn't make the course so short that it would already be over. If it were made longer again later, the
    // application would plan too many days.
    if (wanted < 1 || wanted === times || (wanted < times && wanted <= this.#plan.over(midnight))) return;
    await this.#change(device, () => {
      device.form!.setEndAfter(String(wanted));
      return (midnight, shown) => this.#plan.end(wanted, midnight, shown);
    });
  };

  readonly #fly = async (): Promise<void> => {
    if (this.#kind !== 'traveller') return;
    const place = this.#one(PLACES);
    this.#note(`to ${place}`);
    for (const device of this.#devices) {
      device.place = place;
      await device.refresh();
    }
  };

  /** Lets a minute pass. A device that shows an overdue dose then reads the records again, so it must be up to date. */
  readonly #wait = async (device: PlayedDevice): Promise<void> => {
    this.#service.now += 60_000;
    const minute = this.#service.now - (this.#service.now % 60_000);
    const isDue = (await device.asked()).some((time) => time < minute);
    await device.wait();
    if (isDue) await this.#compare(device);
  };

  /** Sets the clock of a device right, or wrong by a day. */
  readonly #setClock = async (device: PlayedDevice): Promise<void> => {
    device.wrongBy = this.#one([-DAY, 0, DAY]);
    this.#note(`${device.name}'s clock is ${device.wrongBy / HOUR} hours ahead`);
    await device.refresh();
    await this.#compare(device);
  };

  async #check(_device: PlayedDevice): Promise<void> {
    // If only one simulation runs, its steps also show the stored item.
    if (RUNS === 1) this.steps.push(stateOf(this.#service.item));
    await this.#reader.refresh();
    await this.#compare(this.#reader);
    const taken = this.#service.item.pastTimes!.filter(({ isSkipped }) => !isSkipped);
    expect(taken.length, 'tablets taken').toBe(this.#plan.taken);
  }

  async #compare(device: PlayedDevice): Promise<void> {
    const until = this.#service.now + 2 * DAY;
    const asked = (await device.asked()).map((time) => {
      const found = this.#plan.find(time);
      expect(found && !found.isOld, `${device.name} asks for ${atHome.format(time)}`).toBe(true);
      return `${found!.id} ${found!.number}`;
    });
    const [sure, possible] = [until - 3 * HOUR, until + 3 * HOUR].map((end) => this.#plan.open(end));
    const now = asked.filter((dose) => possible!.includes(dose));
    expect(new Set(asked).size, `${device.name} asks once`).toBe(asked.length);
    expect(
      sure!.filter((dose) => !now.includes(dose)),
      `missing on ${device.name}`,
    ).toEqual([]);
    const late = await device.late();
    expect(
      late.filter((time) => time > this.#service.now),
      `too early on ${device.name}`,
    ).toEqual([]);
    const later = new Set(this.#plan.open(this.#service.now + 8 * DAY));
    expect(
      asked.filter((dose) => !later.has(dose)),
      `needless on ${device.name}`,
    ).toEqual([]);
  }
}

beforeAll(() => {
  vi.useFakeTimers({ toFake: ['Date'] });
  vi.stubGlobal('navigator', {});
  vi.stubGlobal('clientConfig', { featureSettings: { largeDbItems: [] } });
  vi.spyOn(console, 'error').mockImplementation(() => {});
});
afterAll(() => void vi.useRealTimers());

test('who corrects a wrong hour is still asked for today’s dose', async () => {
  const at = (time: string) => new Date(`2030-04-${time}:00+03:00`);
  const date = at('09T08').toISOString();
  const times = { dateCreated: date, dateUpdated: date };
  const recurrence = { patternType: 1, dailyType: 1, days: 1, weeks: 1, rangeType: 2, endAfter: 10, weeklyDays: [] };
  const item = {
    ...{ _id: 'i1', name: 'Tablets', isActive: true, type: 1, ...times },
    scheduledTimes: [date],
    recurrence: { ...recurrence, endBy: at('30T08').toISOString() },
    pastTimes: [{ isOnTime: true, isSkipped: false, assignedDate: date }],
  };
  const treatment = { _id: 't1', conditionId: 'c1', isActive: true, ...times, items: [item] } as unknown as Treatment;
  const device = new PlayedDevice('phone', HOME, new PlayedService(at('10T07').getTime(), treatment));
  await device.open();
  for (const hour of ['18', '07']) {
    await device.openForm();
    await device.use(() => new TreatmentRepeatViewModel(device.form!).setScheduledTime(0, at(`10T${hour}`)));
    expect(await device.saveForm()).toBe(true);
  }
  expect((await device.asked())[0]).toBe(at('10T07').getTime());
  device.close();
});

test(`${RUNS} lives with a medicine: as many doses as were entered, each asked for once, at its hour`, {
  timeout: 3_600_000,
}, async () => {
  const failures: string[] = [];
  for (let seed = FIRST; seed < FIRST + RUNS && failures.length < 5; seed++) {
    const life = new Life(seed);
    await life.live().catch((error: Error) => {
      const place = RUNS === 1 ? error.stack! : error.message;
      failures.push([`SEED=${seed}`, ...life.steps, place].join('\n'));
    });
    life.end();
  }
  if (failures.length) throw new Error(failures.join('\n\n'));
});
