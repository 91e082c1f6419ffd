import type { BirthDate } from '../../../src/profile';
import type { LabResult } from '../../../src/profile/model/lab-results';
import type { Treatment } from '../../../src/records';
import { catalogueItem, testOf } from '../../labs/catalogue';
import type { Person } from '../../world';
import { doctors } from '../doctors';
import { inLanguage, type Text, text } from '../texts';

/** Name of the demo patient's hospital. */
export const hospital = text('Riverside Clinic', 'Klinik am Fluss', 'Клиника „Край реката“');

/** Writes the powers 10⁹ and 10¹² in units as "10^9" and "10^12". The font of the papers has no raised 9. 10¹² is
 *  replaced only so that both look alike. */
export const printed = (units: string): string => units.replace('10⁹', '10^9').replace('10¹²', '10^12');

const DAY = 86_400_000;
/** Milliseconds from a paper's date, which is nine in the morning, to the evening of the next day. */
const NEXT_DAY = 1.5 * DAY;
const MEDICINE = 1;

interface LabValue {
  name: string;
  value: string;
  range: string;
  isOutside: boolean;
}

/** Data for the demo's papers. It comes from the person's records, so that papers and records agree. */
export class OnPaper {
  constructor(
    readonly person: Person,
    readonly language: string,
    /** date of the paper */
    readonly date: string,
  ) {}

  readonly say = (value: Text): string => inLanguage(value, this.language);

  private get profile() {
    return this.person.records('profile')[0]!;
  }

  get name(): string {
    return `${this.profile.firstName} ${this.profile.lastName}`;
  }

  get birthday(): string {
    const { year, month, day } = this.profile.birthDate as BirthDate;
    return this.day(new Date(year, month - 1, day));
  }

  get allergies(): string {
    return ((this.profile.allergies as string[] | null) ?? []).join(', ') || '–';
  }

  /** Returns the day of the paper, or the day that is `days` days earlier. */
  before(days = 0): string {
    return this.day(new Date(Date.parse(this.date) - days * DAY));
  }

  day(date: Date): string {
    const language = this.language === 'en' ? 'en-GB' : this.language;
    return new Intl.DateTimeFormat(language, { dateStyle: 'long' }).format(date);
  }

  number(value: number, digits = 0): string {
    return new Intl.NumberFormat(this.language, { minimumFractionDigits: digits }).format(value);
  }

  doctor(code: string): string {
    const name = this.say(doctors.find((doctor) => doctor.code === code)!.name);
    return `${this.say(text('Dr.', 'Dr.', 'Д-р'))} ${name}`;
  }

  /** Returns the medicines of the day after the paper's date, because newly prescribed medicines begin on that day. */
  get medicines(): [name: string, hours: string][] {
    const next = Date.parse(this.date) + NEXT_DAY;
    return (this.person.records('treatment') as unknown as Treatment[])
      .flatMap(({ items }) => items)
      .filter(
        ({ type, dateCreated, dateCompleted }) =>
          type === MEDICINE && Date.parse(dateCreated) <= next && !(dateCompleted && Date.parse(dateCompleted) <= next),
      )
      .map(({ name, scheduledTimes = [] }) => [
        name,
        scheduledTimes.map((time) => `${new Date(time).getHours()}:00`).join(', '),
      ]);
  }

  /** Returns the lab results from the day of the paper, as the application shows them. */
  get labValues(): LabValue[] {
    const results = this.profile.labResults as LabResult[];
    const values = results.filter(({ dateCreated }) => dateCreated === this.date).flatMap(({ values = [] }) => values);
    return values.map(({ id, value }) => {
      const { component, curated = '', units = '' } = catalogueItem(id, this.language)!.loinc;
      const [from = 0, to = Number.POSITIVE_INFINITY] = testOf(id)!.range ?? [];
      const number = Number(value.replace(',', '.'));
      return {
        name: component,
        value: printed(`${value} ${units}`),
        range: printed(curated),
        isOutside: number < from || number > to,
      };
    });
  }
}
