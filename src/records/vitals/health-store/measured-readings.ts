import { calendar } from '../../../localization';
import type { PatientProfile } from '../../../profile';
import type { Services } from '../../../shell/services';
import { ownedKeys } from '../../../shell/storage/keys';
import { type HealthMeasure, measures } from './measures';
import { type HealthField, isSame, storingTime } from './storing-time';

export type MeasuredNeeds = Pick<
  Services,
  'activeProfileService' | 'appState' | 'profileService' | 'serviceClock' | 'site' | 'storageService'
>;
type Part = keyof NonNullable<PatientProfile['bloodPressure']>;

/** The phone tells many readings one by one. */
const CALM = 1000;
/** Both numbers of a blood pressure have one time. Without it they are told within moments: no cuff measures twice in these. */
const TOGETHER = { dated: 1000, undated: 10_000 };
/** after a failure that no return and no connection ends */
const PAUSE = 60_000;

const fields = [...new Set(measures.map(({ field }) => field))];
const isMeasured = (field: string): field is HealthField => fields.includes(field as HealthField);

/** What the phone has measured, on its way into the account holder's record. Of each kind only the newest waits, on the
 *  device: it outlasts the page, a lost connection, and a family member who is shown meanwhile. */
export class MeasuredReadings {
  /** the numbers of a blood pressure that isn't whole yet */
  #parts: { [Name in Part]?: { amount: number; time: number } } = {};
  #work = Promise.resolve();
  #calmTimer?: ReturnType<typeof setTimeout>;
  #unfollowTime?: () => void;

  constructor(
    private readonly services: MeasuredNeeds,
    private readonly announce: (field: HealthField, value: unknown) => void,
  ) {
    const { appState, profileService } = services;
    appState.bind('running', () => this.#storeSoon());
    // The account holder may be shown again.
    profileService.bind('profileUpdated', () => this.#storeSoon());
    this.#storeSoon();
  }

  take(measure: HealthMeasure, value: number, date?: Date): void {
    const now = this.#now;
    const time = Math.min(date?.getTime() ?? now, now);
    const amount = Number(value.toFixed(2));
    if (!('part' in measure)) {
      this.#keep(measure.field, amount, time, !date);
      return;
    }
    this.#parts[measure.part] = { amount, time };
    const { diastolic, systolic } = this.#parts;
    const longest = TOGETHER[date ? 'dated' : 'undated'];
    if (!diastolic || !systolic || Math.abs(diastolic.time - systolic.time) > longest) return;
    this.#parts = {};
    this.#keep(measure.field, { systolic: systolic.amount, diastolic: diastolic.amount }, time, !date);
  }

  /** Somebody has typed one, which makes way only for what was measured later. */
  passOver(field: string, date: Date): void {
    if (!isMeasured(field)) return;
    const kept = this.#kept(field);
    const { others, time: last = 0, value } = kept.read() ?? {};
    const time = date.getTime();
    if (time >= last) kept.write({ value, time, others });
  }

  #keep(field: HealthField, value: unknown, time: number, isUndated: boolean): void {
    const kept = this.#kept(field);
    const last = kept.read();
    const isKnown = [last, last?.others].some(
      (known) => isSame(known?.value, value) && (isUndated || time === known?.time),
    );
    // Told once more, as at each start, or the newest that is left after a later one was deleted.
    if (last && (isKnown || time < last.time)) return;
    if (!this.services.activeProfileService.isMainProfileActive()) {
      kept.write({ time: 0, ...last, others: { value, time } });
      return;
    }
    kept.write({ ...last, value, time, isWaiting: true });
    this.#storeSoon();
  }

  #storeSoon(): void {
    clearTimeout(this.#calmTimer);
    this.#calmTimer = setTimeout(() => {
      this.#work = this.#work.then(() => this.#store());
    }, CALM);
  }

  async #store(): Promise<void> {
    const { profileService, site } = this.services;
    if (!site.isOnLine() || !fields.some((field) => this.#kept(field).read()?.isWaiting)) return;
    await profileService.profile();
    if (!fields.some((field) => this.#isDue(field))) return;
    // Another device may have stored it, or something newer.
    await profileService.getProfileFromServer();
    if (profileService.problem) this.#storeAt(this.#now + PAUSE);
    else for (const field of fields) if (this.#isDue(field)) await this.#save(field);
  }

  /** Whether one waits that can go into the record now. */
  #isDue(field: HealthField): boolean {
    const { activeProfileService, profileService } = this.services;
    const record = profileService.current;
    const kept = this.#kept(field);
    const measured = kept.read();
    // Right after another person was chosen the record is still that of the one before.
    if (!measured?.isWaiting || !record?._id || record.parentId || !activeProfileService.isMainProfileActive())
      return false;
    const now = this.#now;
    const time = storingTime(record, field, measured, now);
    if (!time) kept.write({ ...measured, isWaiting: false });
    else if (time > now) this.#storeAt(time);
    return time !== undefined && time <= now;
  }

  async #save(field: HealthField): Promise<void> {
    const { profileService } = this.services;
    const kept = this.#kept(field);
    const { value } = kept.read()!;
    const before = profileService.current![field];
    const saving = profileService.saveValue(field, value);
    this.announce(field, value);
    try {
      await saving;
    } catch {
      this.announce(field, before);
      this.#storeAt(this.#now + PAUSE);
      return;
    }
    // The phone may have told another one meanwhile.
    const last = kept.read();
    if (last) kept.write({ ...last, stored: value, isWaiting: last.isWaiting && !isSame(last.value, value) });
  }

  #storeAt(time: number): void {
    this.#unfollowTime?.();
    this.#unfollowTime = calendar.at(time, () => this.#storeSoon());
  }

  #kept(field: HealthField) {
    return this.services.storageService.own(ownedKeys.measured, field);
  }

  get #now(): number {
    return this.services.serviceClock.now().getTime();
  }
}
