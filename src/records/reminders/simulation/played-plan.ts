const HOUR = 3_600_000;
const DAY = 24 * HOUR;
/** Clocks are changed on other days elsewhere. */
const BETWEEN_PLACES = 2 * HOUR;

/** One tablet a day. The first one at its hour, and which day of the course that is. */
export interface Tablet {
  id: number;
  first: number;
  day: number;
}

/** What a person would say of a medicine: this is the midday tablet of the third day, and it was taken. Nothing here knows how
 *  the application stores that. No two hours ever have the same minute, so each dose tells whose it is. */
export class PlayedPlan {
  readonly tablets: Tablet[] = [];
  /** days of the course */
  days = Number.POSITIVE_INFINITY;
  /** those of a week on which it is taken, if not on all */
  weekDays?: number[];
  readonly #answers = new Map<string, { time: number; isSkipped: boolean }>();
  readonly #byMinute = new Map<number, Tablet>();

  /** Tells which tablet a dose is; `isOld` if its hour was changed since. */
  find(time: number): { id: number; day: number; isOld: boolean } | undefined {
    const tablet = this.#byMinute.get(minuteOf(time));
    if (!tablet) return undefined;
    const days = Math.round((time - tablet.first) / DAY);
    if (Math.abs(time - tablet.first - days * DAY) > BETWEEN_PLACES) return undefined;
    return { id: tablet.id, day: tablet.day + days, isOld: !this.tablets.includes(tablet) };
  }

  isFree(minute: number): boolean {
    return !this.#byMinute.has(minute);
  }

  answer(time: number, isSkipped: boolean): void {
    const { day, id } = this.find(time)!;
    const before = this.#answers.get(`${id} ${day}`);
    if (before && !before.isSkipped) return;
    // Who answers on an old list means the tablet at its new hour, from the day on which that holds.
    const tablet = this.tablets.find((other) => other.id === id && other.day <= day);
    this.#answers.set(`${id} ${day}`, { time: tablet ? tablet.first + (day - tablet.day) * DAY : time, isSkipped });
  }

  isTaken(time: number): boolean {
    const { day, id } = this.find(time)!;
    return this.#answers.get(`${id} ${day}`)?.isSkipped === false;
  }

  get taken(): number {
    return [...this.#answers.values()].filter(({ isSkipped }) => !isSkipped).length;
  }

  /** on which day of the course something begins that is new today */
  dayAt(midnight: number): number {
    return Math.min(...this.tablets.map((tablet) => this.#from(tablet, midnight).day));
  }

  add(first: number, day: number): void {
    this.#put({ id: this.#byMinute.size, first, day });
  }

  move(id: number, first: number, day: number): void {
    this.remove(id);
    this.#put({ id, first, day });
  }

  /** Nobody is asked for what was missed before hours were changed. */
  restart(midnight: number): void {
    for (const tablet of this.tablets.splice(0)) this.#put(this.#from(tablet, midnight));
  }

  /** The only tablet isn't taken twice within half a day because it was moved. */
  spare(): void {
    const [only, ...others] = this.tablets;
    if (!only || others.length) return;
    const { day, first, id } = only;
    const taken = [...this.#answers.values()].filter(({ isSkipped }) => !isSkipped).map(({ time }) => time);
    const latest = Math.max(...taken);
    for (let next = day; first + (next - day) * DAY < latest + DAY / 2; next++)
      if (!this.#answers.has(`${id} ${next}`)) this.#answers.set(`${id} ${next}`, { time: 0, isSkipped: true });
  }

  remove(id: number): void {
    const index = this.tablets.findIndex((tablet) => tablet.id === id);
    if (index >= 0) this.tablets.splice(index, 1);
  }

  /** What is open until then, as "tablet day". */
  open(until: number): string[] {
    return this.tablets.flatMap(({ day, first, id }) => {
      const open: string[] = [];
      for (let next = day; next < this.days && first + (next - day) * DAY < until; next++) {
        const weekDay = new Date(first + (next - day) * DAY).getDay();
        const isDue = !this.weekDays || this.weekDays.includes(weekDay);
        if (isDue && !this.#answers.has(`${id} ${next}`)) open.push(`${id} ${next}`);
      }
      return open;
    });
  }

  #from({ day, first, id }: Tablet, midnight: number): Tablet {
    const days = Math.max(0, Math.ceil((midnight - first) / DAY));
    return { id, first: first + days * DAY, day: day + days };
  }

  #put(tablet: Tablet): void {
    this.tablets.push(tablet);
    this.#byMinute.set(minuteOf(tablet.first), tablet);
  }
}

const minuteOf = (time: number): number => Math.floor((time % HOUR) / 60_000);
