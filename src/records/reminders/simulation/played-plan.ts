const HOUR = 3_600_000;
const DAY = 24 * HOUR;
/** Clocks are changed on other days elsewhere. */
const BETWEEN_PLACES = 2 * HOUR;

/** One tablet of each day, from a dose on: when that one comes, and which day of the medicine that is. */
interface Tablet {
  id: number;
  first: number;
  number: number;
  /** days of the week, if not all */
  weekDays?: number[];
}

/** What a person would say of a medicine: this is the third midday tablet, and it was taken. Nothing here knows how the
 *  application stores that. No two hours ever have the same minute, so each dose tells whose it is. */
export class PlayedPlan {
  tablets: Tablet[] = [];
  /** on how many days it is taken */
  times = Number.POSITIVE_INFINITY;
  readonly #answers = new Map<string, { time: number; isSkipped: boolean }>();
  /** as they were at any time, the newest first */
  readonly #known: Tablet[] = [];

  /** Tells which tablet a dose is; `isOld` if its hour or day was changed since. */
  find(time: number): { id: number; number: number; isOld: boolean } | undefined {
    const tablet = this.#tablet(time);
    return tablet && { id: tablet.id, number: doseAt(tablet, time)!.number, isOld: !this.tablets.includes(tablet) };
  }

  #tablet(time: number): Tablet | undefined {
    return this.#known.find((tablet) => minuteOf(tablet.first) === minuteOf(time) && doseAt(tablet, time));
  }

  /** the tablet that comes at an hour now */
  at(hour: number): Tablet {
    return this.tablets.find(({ first }) => minuteOf(first) === minuteOf(hour))!;
  }

  answer(time: number, isSkipped: boolean): void {
    const { id, isOld, number } = this.find(time)!;
    if (this.isTaken(time)) return;
    // Who answers on an old list means the tablet at its new hour, from the day on which that holds.
    const tablet = this.tablets.find((other) => other.id === id);
    const now = tablet && [...dosesOf(tablet, time + 8 * DAY)].find((dose) => dose.number === number);
    this.#answers.set(`${id} ${number}`, { time: isOld && now ? now.time : time, isSkipped });
  }

  isTaken(time: number): boolean {
    const { id, number } = this.find(time)!;
    return this.#answers.get(`${id} ${number}`)?.isSkipped === false;
  }

  get taken(): number {
    return [...this.#answers.values()].filter(({ isSkipped }) => !isSkipped).length;
  }

  /** A new one at this hour: it ends with the others. */
  add(first: number, weekDays?: number[]): void {
    this.#put({ id: this.#known.length, first, number: 0, weekDays });
  }

  /** One more, from today on if that is one of its days and no later one was answered, and else from the next. */
  more(hour: number, midnight: number): void {
    this.#restart(midnight);
    const { weekDays } = this.tablets[0]!;
    const next = this.#nextDay(midnight);
    const days = Math.floor((next.time - midnight) / DAY);
    const hasBegun = (!weekDays || weekDays.includes(new Date(hour).getDay())) && this.#latest >= midnight;
    const tablet = { id: this.#known.length, weekDays };
    const first = hasBegun ? hour : hour + days * DAY;
    const doses = dosesOf({ ...tablet, first, number: next.number - Number(hasBegun && days > 0) }, first + 9 * DAY);
    const { number, time } = [...doses][Number(hasBegun && hour < this.#latest)]!;
    this.#put({ ...tablet, first: time, number });
  }

  remove(id: number, midnight: number): void {
    this.#restart(midnight);
    this.#drop(id);
  }

  #drop(id: number): void {
    this.tablets = this.tablets.filter((tablet) => tablet.id !== id);
  }

  /** how often something was due before today */
  over(midnight: number): number {
    return Math.max(...this.tablets.map((tablet) => this.#from(tablet, midnight).number));
  }

  /** Whether it comes on another day than on an old list. */
  isOnOtherDay(time: number): boolean {
    const { id, number } = this.find(time)!;
    const tablet = this.tablets.find((other) => other.id === id);
    const now = tablet && [...dosesOf(tablet, time + 40 * DAY)].find((dose) => dose.number === number);
    // A week's dose of which the day is over counts for the next one, if that comes soon.
    return now ? new Date(now.time).getDate() !== new Date(time).getDate() : Boolean(tablet?.weekDays);
  }

  /** Once it was over, the rest begins today. */
  end(times: number, midnight: number): void {
    const isOver = this.tablets.every((tablet) => this.#from(tablet, midnight).number >= this.times);
    if (isOver)
      for (const tablet of this.tablets.splice(0))
        this.#put({ ...tablet, first: this.#from(tablet, midnight).time, number: this.times });
    this.times = times;
  }

  #from(tablet: Tablet, midnight: number): { time: number; number: number } {
    return [...dosesOf(tablet, midnight + 40 * DAY)].find(({ time }) => time >= midnight)!;
  }

  /** What was taken or skipped today stays so, and the next one comes at this hour of its day. The only tablet isn't taken twice
   *  within half a day because of that. A day that was left out so is due again when it no longer comes too soon. */
  move(id: number, hour: number, midnight: number): void {
    this.#restart(midnight);
    const tablet = this.tablets.find((other) => other.id === id)!;
    const next = this.#next(tablet, midnight);
    let first = next.time - ((next.time - midnight) % DAY) + (hour - midnight);
    const isDue = !tablet.weekDays || tablet.weekDays.includes(new Date(first - DAY).getDay());
    const isLeftOut = this.tablets.length === 1 && isDue && next.time - this.#latest < 1.5 * DAY;
    const tomorrow = new Date(this.#latest).setHours(24, 0, 0, 0);
    if (isLeftOut && first - DAY >= Math.max(midnight, tomorrow) && !this.#isTooSoon(first - DAY)) first -= DAY;
    else if (this.#isTooSoon(first)) first = [...dosesOf({ ...tablet, first: first + DAY }, first + 9 * DAY)][0]!.time;
    this.#drop(id);
    this.#put({ ...tablet, first, number: next.number });
  }

  #isTooSoon(time: number): boolean {
    const latest = Math.max(...[...this.#answers.values()].map((answer) => (answer.isSkipped ? 0 : answer.time)));
    return this.tablets.length === 1 && time < latest + DAY / 2;
  }

  /** Nobody is asked for what was missed before something was changed. */
  #restart(midnight: number): void {
    for (const tablet of this.tablets.splice(0)) {
      const { number, time } = this.#from(tablet, midnight);
      this.#put({ ...tablet, first: time, number });
    }
  }

  /** Other days of the week. What is left comes on these, in its order. A day that comes too soon after the last one is left
   *  out. */
  moveDays(weekDays: number[], midnight: number): void {
    const isOld = this.tablets.some((tablet) => [...dosesOf(tablet, midnight)].length);
    this.#restart(midnight);
    const dayOf = (time: number) => Math.floor((time - midnight) / DAY);
    const latest = dayOf(this.#latest);
    const next = this.#nextDay(midnight);
    const least = Math.min(gapOf(weekDays), gapOf(this.tablets[0]!.weekDays!)) / 2;
    const isOver = (day: number) => ![day, latest].includes(dayOf(next.time)) && Math.abs(day - latest) <= least;
    const isDue = (day: number) => weekDays.includes(new Date(midnight + DAY / 2 + day * DAY).getDay());
    // It doesn't begin before its start. Only a number of days tells one that was moved and of which nothing was taken.
    const isCounted = next.number > 0 && this.times < Number.POSITIVE_INFINITY;
    const hasBegun = isOld || isCounted || next.time - this.#latest < 14 * DAY;
    let first = hasBegun ? 0 : dayOf(next.time);
    const hour = next.time - dayOf(next.time) * DAY;
    while (!isDue(first) || isOver(first) || this.#isTooSoon(hour + first * DAY)) first++;
    for (const tablet of this.tablets.splice(0)) {
      const { number, time } = this.#next(tablet, midnight);
      let day = first;
      for (let left = number - next.number; left > 0; left -= Number(isDue(day))) day++;
      this.#put({ ...tablet, first: time + (day - dayOf(time)) * DAY, number, weekDays });
    }
  }

  /** the last dose that was answered */
  get #latest(): number {
    return Math.max(0, ...[...this.#answers.values()].map(({ time }) => time));
  }

  /** What is open until then, as "tablet number". */
  open(until: number): string[] {
    return this.tablets.flatMap((tablet) =>
      [...dosesOf(tablet, until)]
        .filter(({ number }) => number < this.times)
        .map(({ number }) => `${tablet.id} ${number}`)
        .filter((dose) => !this.#answers.has(dose)),
    );
  }

  /** the first on which something is left */
  #nextDay(midnight: number): { time: number; number: number } {
    const all = this.tablets.map((tablet) => this.#next(tablet, midnight));
    return all.reduce((one, other) => (other.time < one.time ? other : one));
  }

  #next(tablet: Tablet, midnight: number): { time: number; number: number } {
    const doses = [...dosesOf(tablet, midnight + 40 * DAY)];
    return doses.find(({ number, time }) => time >= midnight && !this.#answers.has(`${tablet.id} ${number}`))!;
  }

  #put(tablet: Tablet): void {
    this.tablets.push(tablet);
    this.#known.unshift(tablet);
  }
}

function* dosesOf({ first, number, weekDays }: Tablet, until: number): Generator<{ time: number; number: number }> {
  for (let time = first, next = number; time < until; time += DAY)
    if (!weekDays || weekDays.includes(new Date(time).getDay())) yield { time, number: next++ };
}

const doseAt = (tablet: Tablet, time: number) =>
  [...dosesOf(tablet, time + BETWEEN_PLACES)].find((dose) => Math.abs(dose.time - time) <= BETWEEN_PLACES);

/** the fewest days from one to the next */
const gapOf = (weekDays: number[]): number =>
  Math.min(...weekDays.flatMap((day) => weekDays.map((other) => (other - day + 7) % 7 || 7)));

const minuteOf = (time: number): number => Math.floor((time % HOUR) / 60_000);
