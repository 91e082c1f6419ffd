import { calendar } from '../../../localization';
import type { PatientProfile } from '../../../profile';
import type { Services } from '../../../shell/services';
import { isSameRecord } from '../../../shell/storage/is-same-record';
import { ownedKeys } from '../../../shell/storage/keys';
import { type HealthMeasure, measures } from './measures';
import { type HealthField, storingTime } from './storing-time';

export type MeasuredNeeds = Pick<
  Services,
  'activeProfileService' | 'appState' | 'profileService' | 'serviceClock' | 'site' | 'storageService'
>;
type Part = keyof NonNullable<PatientProfile['bloodPressure']>;

/** Debounce in milliseconds, because the phone reports many readings one by one. */
const CALM = 1000;
/** The phone can report the same reading twice, with times that differ by up to this many milliseconds. It rounds some
 *  of the times. */
const SECOND = 1000;
/** Milliseconds within which both numbers of a blood pressure arrive. Used if the phone doesn't report their times. */
const TOGETHER = 10_000;
/** milliseconds until the next attempt, if saving fails although there is a connection */
const PAUSE = 60_000;

const fields = [...new Set(measures.map(({ field }) => field))];
const isMeasured = (field: string): field is HealthField => fields.includes(field as HealthField);

/** Saves the phone's readings in the account holder's record. The device keeps the newest unsaved reading of each
 *  kind. */
export class MeasuredReadings {
  /** the part of a blood pressure (systolic or diastolic) that has arrived, while the other is still missing */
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
    // Readings can be saved only while the account holder's own profile is selected. If the user selects a family
    // member's profile before a reading is saved, the reading has to wait. `profileUpdated` is also raised when the
    // user selects another profile, so the waiting readings are saved when the user returns to the own profile.
    profileService.bind('profileUpdated', () => this.#storeSoon());
    this.#storeSoon();
  }

  take(measure: HealthMeasure, value: number, date?: Date): void {
    const amount = Number(value.toFixed(2));
    if (!('part' in measure)) {
      this.#keep(measure.field, amount, date);
      return;
    }
    this.#parts[measure.part] = { amount, time: date?.getTime() ?? this.#now };
    const { diastolic, systolic } = this.#parts;
    const longest = date ? SECOND : TOGETHER;
    if (!diastolic || !systolic || Math.abs(diastolic.time - systolic.time) > longest) return;
    this.#parts = {};
    this.#keep(measure.field, { systolic: systolic.amount, diastolic: diastolic.amount }, date);
  }

  /** Remembers a value that the patient has typed. Only a later reading of the phone replaces it. */
  passOver(field: string, value: unknown, date: Date): void {
    if (!isMeasured(field)) return;
    const kept = this.#kept(field);
    const { waiting, ...last } = kept.read() ?? {};
    const typed = { value, time: date.getTime() };
    kept.write({ ...last, typed, waiting: waiting && waiting.time > typed.time ? waiting : undefined });
  }

  #keep(field: HealthField, value: unknown, date?: Date): void {
    const kept = this.#kept(field);
    const last = kept.read();
    const now = this.#now;
    const time = date?.getTime() ?? now;
    const isKnown = [last?.told, last?.typed].some((known) => {
      if (!known) return false;
      // The phone reports the same reading again at each start of the application.
      if (isSameRecord(known.value, value) && (!date || Math.abs(time - known.time) < SECOND)) return true;
      // Ignores older readings, because the phone reports them again when the patient deletes a newer one. If a wrong
      // clock has put `known.time` in the future, new readings must still be saved.
      return time < known.time && known.time <= now;
    });
    if (isKnown) return;
    const told = { value, time };
    const isOurs = this.services.activeProfileService.isMainProfileActive();
    kept.write({ ...last, told, waiting: isOurs ? { value, time: Math.min(time, now) } : last?.waiting });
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
    if (!site.isOnLine() || !fields.some((field) => this.#kept(field).read()?.waiting)) return;
    await profileService.profile();
    if (!fields.some((field) => this.#isDue(field))) return;
    // Reads the record first, because another device may have stored this reading, or a newer one.
    await profileService.getProfileFromServer();
    if (profileService.problem) this.#storeAt(this.#now + PAUSE);
    else for (const field of fields) if (this.#isDue(field)) await this.#save(field);
  }

  /** Returns whether a reading can be saved now. Deletes an outdated reading, and plans a later attempt if needed. */
  #isDue(field: HealthField): boolean {
    const { activeProfileService, profileService } = this.services;
    const record = profileService.current;
    const kept = this.#kept(field);
    const { waiting, ...last } = kept.read() ?? {};
    // Right after a switch to the account holder, `record` is still that of another family member.
    if (!waiting || !record?._id || record.parentId || !activeProfileService.isMainProfileActive()) return false;
    const now = this.#now;
    const time = storingTime(record, field, { ...waiting, stored: last.stored }, now);
    if (!time) kept.write(last);
    else if (time > now) this.#storeAt(time);
    return time !== undefined && time <= now;
  }

  async #save(field: HealthField): Promise<void> {
    const { profileService } = this.services;
    const kept = this.#kept(field);
    const { value } = kept.read()!.waiting!;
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
    // If the phone has reported another reading meanwhile, that reading still has to be saved.
    const last = kept.read();
    const waiting = isSameRecord(last?.waiting?.value, value) ? undefined : last?.waiting;
    if (last) kept.write({ ...last, stored: value, waiting });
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
