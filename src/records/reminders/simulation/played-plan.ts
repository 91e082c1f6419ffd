import { calendar } from '../../../localization';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;
/** Largest difference between the times of the same dose before and after a flight to another country. The application
 *  moves all doses by an hour when the clocks are changed in the country where the patient is. Each of the two
 *  countries may have changed its clocks since the first dose, so the difference can be two hours. */
const BETWEEN_PLACES = 2 * HOUR;

/** A dose that the patient takes at the same time on each day of the course, such as the midday tablet. */
interface Tablet {
  /** stays the same when the schedule is changed */
  id: number;
  /** time of the first dose since the latest change of the schedule */
  first: number;
  /** Number of the day on which the dose at `first` is due. Only days with a dose are counted. The first day of the
   *  whole course is 0, so this is greater than 0 if the schedule was changed later in the course. */
  number: number;
  /** days of the week, if not all */
  weekDays?: number[];
}

/** The patient's answer about a dose. `time`: planned time of the dose. `given`: time at which the patient has
 *  answered. */
interface Answer {
  time: number;
  given: number;
  isSkipped: boolean;
}

/** Expected doses, calculated without the application's code, so that the test finds mistakes in that code. */
export class PlayedPlan {
  tablets: Tablet[] = [];
  /** number of days on which the medicine is taken */
  times = Number.POSITIVE_INFINITY;
  /** start date that the patient has chosen, or 0 */
  #start = 0;
  readonly #answers = new Map<string, Answer>();
  /** all versions of all tablets, the newest first */
  readonly #known: Tablet[] = [];

  constructor(private readonly isRound: boolean) {}

  /** Returns which of the day's tablets was planned at `time`, and on which day of the course (from 0). `isOld`: the
   *  current schedule has no dose at `time`. */
  find(time: number): { id: number; number: number; isOld: boolean } | undefined {
    const tablet = this.#tablet(time);
    return tablet && { id: tablet.id, number: doseAt(tablet, time)!.number, isOld: !this.tablets.includes(tablet) };
  }

  #tablet(time: number): Tablet | undefined {
    return this.#known.find((tablet) => this.#isSameHour(tablet.first, time) && doseAt(tablet, time));
  }

  /** returns the tablet that is taken at this time of day under the latest schedule */
  at(hour: number): Tablet {
    return this.tablets.find(({ first }) => this.#isSameHour(first, hour))!;
  }

  /** Returns whether both times belong to the same tablet. If `isRound` is true, all tablets are taken on the full
   *  hour, so the hours are compared. Otherwise, no two tablets are taken at the same minute of an hour, so it is
   *  enough to compare the minutes. */
  #isSameHour(one: number, other: number): boolean {
    const hours = [one, other].map((time) => new Date(time).getHours());
    return (one - other) % HOUR === 0 && (!this.isRound || hours[0] === hours[1]);
  }

  answer(time: number, isSkipped: boolean, given: number): void {
    const { id, isOld, number } = this.find(time)!;
    if (this.isTaken(time)) return;
    const tablet = this.tablets.find((other) => other.id === id);
    const now = tablet && [...dosesOf(tablet, time + 8 * DAY)].find((dose) => dose.number === number);
    this.#answers.set(`${id} ${number}`, { time: isOld && now ? now.time : time, isSkipped, given });
  }

  isTaken(time: number): boolean {
    const { id, number } = this.find(time)!;
    return this.#answers.get(`${id} ${number}`)?.isSkipped === false;
  }

  /** returns whether the patient has answered a dose that was planned at this moment */
  isAnswered(time: number): boolean {
    return [...this.#answers.values()].some((answer) => answer.time === time);
  }

  get taken(): number {
    return new Set([...this.#answers.values()].filter(({ isSkipped }) => !isSkipped)).size;
  }

  /** Adds a tablet to a new course. The patient takes it every day, or only on `weekDays`. `first`: timestamp of the
   *  start date, at the time of day at which the tablet is to be taken. */
  add(first: number, weekDays?: number[]): void {
    this.#put({ id: this.#known.length, first, number: 0, weekDays });
  }

  /** Adds one more tablet to each remaining day of the course. The new tablet is taken at the same time each day.
   *  `hour` is this time on the present day, as a timestamp. */
  more(hour: number, midnight: number): void {
    this.#restart(this.#since(midnight));
    const { weekDays } = this.tablets[0]!;
    const next = this.#nextDay(midnight);
    const days = daysBetween(midnight, next.time);
    const latest = this.#latestBefore(next.time);
    const isToday = (time: number) => time >= midnight && time < midnight + DAY;
    const hasBegun =
      (!weekDays || weekDays.includes(new Date(hour).getDay())) && isToday(latest) && this.#start <= midnight;
    const tablet = { id: this.#known.length, weekDays };
    const first = hasBegun ? hour : addDays(hour, days);
    const doses = dosesOf({ ...tablet, first, number: next.number - Number(hasBegun && days > 0) }, first + 9 * DAY);
    // If the patient has already taken or skipped today's evening tablet, an added midday tablet isn't due today.
    const { number, time } = [...doses][Number(hasBegun && hour < latest)]!;
    // Skips the added tablet on each day on which the patient has skipped all other tablets in advance.
    for (let day = next.number + 1; day < next.number + 9; day++) {
      const others = this.tablets.map(({ id }) => this.#answers.get(`${id} ${day}`));
      if (others.every((answer) => answer?.isSkipped))
        this.#answers.set(`${tablet.id} ${day}`, { ...others[0]!, time: atHourOf(hour, others[0]!.time) });
    }
    this.#put({ ...tablet, first: time, number });
  }

  remove(id: number, midnight: number): void {
    this.#restart(this.#since(midnight));
    this.#drop(id);
  }

  #drop(id: number): void {
    this.tablets = this.tablets.filter((tablet) => tablet.id !== id);
  }

  /** Returns how many days of the course are over. All days before `midnight` are over. If the patient has already
   *  answered a dose of today or of a later day, the days up to and including that one are over too. */
  over(midnight: number): number {
    // Days without a planned dose aren't counted. On all other days, a tablet has one dose, so the number of a dose is
    // also the number of its day.
    const answered = [...this.#answers.keys()].map((dose) => Number(dose.split(' ')[1]) + 1);
    return Math.max(...answered, ...this.tablets.map((tablet) => this.#next(tablet, midnight).number));
  }

  /** Returns whether a change of the schedule has moved the dose that was planned at `time` to another day. */
  isOnOtherDay(time: number): boolean {
    const { id, number } = this.find(time)!;
    const tablet = this.tablets.find((other) => other.id === id);
    const now = tablet && [...dosesOf(tablet, time + 40 * DAY)].find((dose) => dose.number === number);
    // After a change of the schedule, this dose may no longer exist. If the tablet is taken on certain days of the
    // week, the application may then assign the patient's answer to a dose on another day. So the result is true for
    // such tablets.
    return now ? new Date(now.time).getDate() !== new Date(time).getDate() : Boolean(tablet?.weekDays);
  }

  /** Simulates that the patient changes when the course ends. `times` is the new number of days on which the medicine
   *  is taken. If the course was already over, it continues today at the earliest. */
  end(times: number, midnight: number, shown: readonly number[]): void {
    const since = this.#since(midnight);
    const isOver = this.tablets.every((tablet) =>
      [this.#from(tablet, midnight), this.#next(tablet, since)].every(({ number }) => number >= this.times),
    );
    if (isOver) {
      for (const tablet of this.tablets.splice(0))
        this.#put({ ...tablet, first: this.#from(tablet, midnight).time, number: this.times });
      this.#goOn(midnight, shown, (tablet, first) => ({ ...tablet, first }), true);
    }
    this.times = times;
  }

  #from(tablet: Tablet, midnight: number): { time: number; number: number } {
    return [...dosesOf(tablet, midnight + 40 * DAY)].find(({ time }) => time >= midnight)!;
  }

  move(id: number, hour: number, midnight: number, shown: readonly number[]): void {
    this.#goOn(midnight, shown, (tablet, time) => ({
      ...tablet,
      first: tablet.id === id ? atHourOf(hour, time) : time,
    }));
  }

  /** Sets a later start: no more doses before that day. */
  pause(start: number, midnight: number): void {
    this.#start = start;
    this.#restart(midnight);
    for (const tablet of this.tablets.splice(0)) {
      const { number, time } = this.#next(tablet, midnight);
      const first = atHourOf(time, start);
      this.#put({ ...tablet, first: [...dosesOf({ ...tablet, first }, first + 9 * DAY)][0]!.time, number });
    }
  }

  /** After a change of the schedule, the patient can still mark recently missed doses as taken or skipped. Returns the
   *  first day for which this is possible: half an interval between two doses before today. If the old and the new
   *  schedule have different intervals, the shorter one counts. */
  #since(midnight: number, newDays?: number[]): number {
    const { weekDays } = this.tablets[0]!;
    const least = Math.min(gapOf(weekDays), gapOf(newDays ?? weekDays)) / 2;
    return addDays(midnight, -Math.floor(least));
  }

  #restart(since: number): void {
    for (const tablet of this.tablets.splice(0)) {
      const { number, time } = this.#from(tablet, since);
      this.#put({ ...tablet, first: time, number });
    }
  }

  moveDays(weekDays: number[], midnight: number, shown: readonly number[]): void {
    this.#goOn(midnight, shown, (tablet, first) => ({ ...tablet, first, weekDays }), false, weekDays);
  }

  /** Moves the open doses of this simulated plan to new hours or days, as the application does when the patient changes
   *  them. `shown`: times that the application shows for these doses after the change. `isOver`: whether the course was
   *  already over before the change. */
  #goOn(
    midnight: number,
    shown: readonly number[],
    change: (tablet: Tablet, next: number) => Tablet,
    isOver = false,
    newDays?: number[],
  ): void {
    const since = this.#since(midnight, newDays);
    this.#restart(since);
    const dayOf = (time: number) => daysBetween(midnight, time);
    const next = this.#nextDay(since);
    const gaps = this.tablets.map(({ weekDays }) => gapOf(weekDays));
    const known = this.tablets[0]!.weekDays;
    const ahead = [...this.#answers].filter(([dose, { isSkipped, time }]) => {
      const tablet = this.tablets.find(({ id }) => id === Number.parseInt(dose, 10));
      return isSkipped && tablet && time > this.#next(tablet, since).time;
    });
    const changed = this.tablets.splice(0).map((tablet) => {
      const { number, time } = this.#next(tablet, since);
      return { ...change(tablet, time), number };
    });
    const [{ weekDays }] = changed as [Tablet];
    const hour = Math.min(...changed.map(({ first }) => addDays(first, -dayOf(first))));
    const least = Math.min(gapOf(weekDays), ...gaps) / 2;
    const isTooSoon = this.#tooSoon(
      isOver ? Number.POSITIVE_INFINITY : next.time,
      least,
      midnight,
      changed.length === 1,
    );
    const isOn = (days: number[] | undefined, day: number) =>
      !days || days.includes(new Date(midnight + DAY / 2 + day * DAY).getDay());
    const isDue = (day: number) => isOn(weekDays, day);
    const nextFrom = (day: number): number => (!isDue(day) || isTooSoon(addDays(hour, day)) ? nextFrom(day + 1) : day);
    const nextDue = (day: number): number => (isDue(day) ? day : nextDue(day + 1));
    // If the patient takes several tablets a day and changes only their times, the search for the next dose
    // (`nextFrom`) begins on the day for which it was planned. In all other cases, the search can begin on an earlier
    // day. It always skips days on which the dose would be too soon after the last one.
    const stands = changed.length > 1 && !newDays && !isOver;
    // Before the first answer, the plan starts on the first day that the application shows (`shown`), because the
    // simulation can't always calculate this day. For example, the patient enters today as the start date in Sofia, and
    // then flies to New York, where the start date is still tomorrow. The application keeps it, as if the patient had
    // chosen a later start. After the first answer, the course has begun, so this can't happen.
    const start =
      shown.length && !this.#answers.size
        ? dayOf(Math.min(...shown))
        : nextFrom(stands ? dayOf(next.time) : Math.max(Math.min(0, dayOf(next.time)), dayOf(this.#start)));
    for (const tablet of changed) {
      let day = start;
      for (let past = dayOf(next.time); past < dayOf(tablet.first); past++)
        if (isOn(known, past)) day = nextDue(day + 1);
      this.#put({ ...tablet, first: addDays(tablet.first, day - dayOf(tablet.first)) });
    }
    // The patient may have skipped a day in advance. That answer is stored under the number of a dose, and the change
    // of the plan may have given the doses of that day other numbers. So the answer moves to the dose that is now
    // planned on the same day.
    for (const [dose] of ahead) this.#answers.delete(dose);
    for (const [dose, answer] of ahead) {
      const tablet = this.tablets.find(({ id }) => id === Number.parseInt(dose, 10));
      const now =
        tablet && [...dosesOf(tablet, answer.time + DAY)].find(({ time }) => dayOf(time) === dayOf(answer.time));
      // If no dose is planned on that day now, the answer is kept under a key that no dose has, so that the day still
      // counts as answered.
      this.#answers.set(now ? `${tablet.id} ${now.number}` : `${dose} before`, {
        ...answer,
        time: now?.time ?? answer.time,
      });
    }
  }

  /** The returned function checks a new time for the next dose: it returns true if that time is too soon after the last
   *  dose. `next` is the time that the next dose had before the change. `least` is half the shortest interval between
   *  two doses, in days. */
  #tooSoon(next: number, least: number, midnight: number, isOnly: boolean): (time: number) => boolean {
    // `midnight` is the start of today, so `dayOf` returns 0 for today and 1 for tomorrow.
    const dayOf = (time: number) => daysBetween(midnight, time);
    const before = [...this.#answers.values()].filter(({ time }) => time < next);
    const latest = this.#latestBefore(next);
    const taken = Math.max(this.takenLate, ...before.filter(({ isSkipped }) => !isSkipped).map(({ time }) => time));
    const far = dayOf(least < 1 ? latest : Math.max(latest, taken)) + least;
    const now = calendar.now().getTime();
    // `time` is the new time of the dose. If it has passed, the patient would take the dose now: `Math.max(time, now)`.
    return (time) =>
      // The dose is too soon in two cases. First: the patient takes only one tablet a day (`isOnly`), the new time is
      // earlier than the planned one (`next`), and it is less than half a day after the last dose was taken.
      (isOnly && Math.max(time, now) < next && time < taken + DAY / 2) ||
      // Second: the dose would be taken at most half an interval after the day of the last dose. For a daily dose, that
      // is the same day. For a dose once a week, it is up to three days later.
      (dayOf(Math.max(time, now)) <= far &&
        // The second case has two exceptions: `time` is on the day for which the dose was planned anyway, or this dose
        // and the last one were planned for the same day.
        ![time, latest].map(dayOf).includes(dayOf(next)));
  }

  /** Returns the time at which the last dose was taken, if that was after its planned day, otherwise 0. */
  get takenLate(): number {
    const taken = [...this.#answers.values()].filter(({ isSkipped }) => !isSkipped);
    const given = Math.max(0, ...taken.map((answer) => answer.given));
    return new Date(given).setHours(0, 0, 0, 0) > Math.max(...taken.map(({ time }) => time)) ? given : 0;
  }

  /** returns the planned time of the last dose that was answered */
  get latest(): number {
    return this.#latestBefore(Number.POSITIVE_INFINITY);
  }

  #latestBefore(next: number): number {
    return Math.max(0, ...[...this.#answers.values()].map(({ time }) => time).filter((time) => time < next));
  }

  /** Returns the open doses before `until`. "2 5" is tablet 2 on day 5. Days count from 0 to `times` - 1. */
  open(until: number): string[] {
    return this.tablets.flatMap((tablet) =>
      [...dosesOf(tablet, until)]
        .filter(({ number }) => number < this.times)
        .map(({ number }) => `${tablet.id} ${number}`)
        .filter((dose) => !this.#answers.has(dose)),
    );
  }

  /** returns the first open dose from `midnight` on */
  #nextDay(midnight: number): { time: number; number: number } {
    const all = this.tablets.map((tablet) => this.#next(tablet, midnight));
    return all.reduce((one, other) => (other.time < one.time ? other : one));
  }

  #next(tablet: Tablet, midnight: number): { time: number; number: number } {
    const doses = [...dosesOf(tablet, midnight + 40 * DAY)];
    return doses.find(({ number, time }) => time >= midnight && !this.#answers.has(`${tablet.id} ${number}`))!;
  }

  #put(tablet: Tablet): void {
    // Answers are stored under the number of their dose, and a change of the schedule can give the same dose another
    // number. So if the patient has already answered the dose that is due at `tablet.first`, the answer is also stored
    // under its new number. Otherwise this plan would count the dose as open.
    const known = [...this.#answers.values()].find(({ time }) => time === tablet.first);
    if (known) this.#answers.set(`${tablet.id} ${tablet.number}`, known);
    this.tablets.push(tablet);
    this.#known.unshift(tablet);
  }
}

function* dosesOf({ first, number, weekDays }: Tablet, until: number): Generator<{ time: number; number: number }> {
  for (let time = first, next = number; time < until; time = addDays(time, 1))
    if (!weekDays || weekDays.includes(new Date(time).getDay())) yield { time, number: next++ };
}

const doseAt = (tablet: Tablet, time: number) =>
  [...dosesOf(tablet, time + BETWEEN_PLACES)].find((dose) => Math.abs(dose.time - time) <= BETWEEN_PLACES);

/** Adds days to the local date, because a day on which the clocks are changed has 23 or 25 hours. */
const addDays = (time: number, days: number): number => new Date(time).setDate(new Date(time).getDate() + days);
const daysBetween = (midnight: number, time: number): number =>
  Math.round((new Date(time).setHours(0, 0, 0, 0) - midnight) / DAY);

const atHourOf = (time: number, day: number): number =>
  new Date(day).setHours(new Date(time).getHours(), new Date(time).getMinutes());

/** returns the least number of days from one of the week days to the next */
const gapOf = (weekDays = [0, 1, 2, 3, 4, 5, 6]): number =>
  Math.min(...weekDays.flatMap((day) => weekDays.map((other) => (other - day + 7) % 7 || 7)));
