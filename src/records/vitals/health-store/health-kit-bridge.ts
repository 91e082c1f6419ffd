import { config } from '../../../config';
import type { PatientProfile } from '../../../profile';
import type { Services } from '../../../shell/services';
import { RawService } from '../../../toolkit';
import { type HealthMeasure, measures } from './measures';

declare module '../../../shell/services' {
  interface Services {
    healthKitBridge: HealthKitBridge;
  }
}

type Needs = Pick<Services, 'activeProfileService' | 'appState' | 'nativeShell' | 'page' | 'profileService' | 'user'>;
type Pressure = NonNullable<PatientProfile['bloodPressure']>;

/** The store tells the application's own values too, soon after they were written. */
const ECHO_TIME = 500;
/** People often correct a blood pressure: only the last one of a series is written. */
const PRESSURE_DELAY = 10_000;

/** A value of the store that our service didn't take. */
interface Refused {
  measure: HealthMeasure;
  value: number;
  /** what the record had, if that was known */
  before?: number | null;
}

/** Keeps the account holder's vitals and the phone's health store in step, both ways. */
export class HealthKitBridge extends RawService<{ hkValueChanged: { key: string; value: unknown } }> {
  healthkitAvailable = false;
  #isAsked = false;
  /** written by the application just now */
  readonly #pending = new Set<string>();
  /** One value after the other: two may belong to one measurement. */
  #work = Promise.resolve();
  #refused: Refused[] = [];
  #pressureTimer?: ReturnType<typeof setTimeout>;

  constructor(private readonly services: Needs) {
    super();
    services.appState.bind('running', () => this.#tryAgain());
  }

  /** Comes with each section that opens; the user is asked once. */
  async requestPermissions(): Promise<void> {
    const { nativeShell, page, profileService, user } = this.services;
    const isOfUser = !config.specialUserData && !user.customData.isReadOnly;
    if (this.#isAsked || !page.isNativeShell || nativeShell.device.system === 'android' || !isOfUser) return;
    this.#isAsked = true;
    const { healthStore } = nativeShell;
    this.healthkitAvailable = await healthStore.isAvailable();
    if (!this.healthkitAvailable) return;
    profileService.bind('valueEntered', ({ field, time, value }) => this.trySetHealthKitValue(field, value, time));
    try {
      await healthStore.requestAccess(measures.map(({ type }) => type));
    } catch {
      // Whoever doesn't want it simply goes on without.
      return;
    }
    for (const measure of measures)
      healthStore.watch(measure.type, measure.unit, (value) => this.#take(measure, value));
  }

  /** Writes a value in its stored unit into the store. Fields that it doesn't know are left out. */
  trySetHealthKitValue(key: string, value: unknown, date: Date): void {
    if (!this.healthkitAvailable || !this.services.activeProfileService.isMainProfileActive()) return;
    const measure = measures.find(({ field }) => field === key);
    if (!measure || !value) return;
    if (key !== 'bloodPressure') void this.#write([measure], [Number(value)], date);
    else {
      clearTimeout(this.#pressureTimer);
      const { diastolic = 0, systolic = 0 } = value as Pressure;
      const both = measures.filter(({ field }) => field === key);
      this.#pressureTimer = setTimeout(() => this.#write(both, [systolic, diastolic], date), PRESSURE_DELAY);
    }
  }

  /** Scripts call it after changes of their own. There is no copy that could be old. */
  invalidateProfile(): void {}

  async #write(written: HealthMeasure[], values: number[], date: Date): Promise<void> {
    const { healthStore } = this.services.nativeShell;
    const [one, other] = written.map(({ type, unit }, index) => ({ type, unit, amount: values[index]! }));
    try {
      await (other ? healthStore.savePressure(one!, other, date) : healthStore.save(one!, date));
    } catch {
      // The user may have forbidden it, and the record has the value.
      return;
    }
    for (const { type } of written) this.#pending.add(type);
    setTimeout(() => {
      for (const { type } of written) this.#pending.delete(type);
    }, ECHO_TIME);
  }

  /** A new value of the store. What comes while somebody else is shown isn't theirs. */
  #take(measure: HealthMeasure, value: number): void {
    if (this.#pending.has(measure.type)) return;
    if (this.services.activeProfileService.isMainProfileActive()) this.#enqueue({ measure, value });
  }

  /** Without a connection nothing was stored. */
  #tryAgain(): void {
    for (const refused of this.#refused.splice(0)) this.#enqueue(refused);
  }

  #enqueue(sample: Refused): void {
    this.#work = this.#work.then(() => this.#store(sample));
  }

  async #store({ before, measure, value }: Refused): Promise<void> {
    const { activeProfileService, profileService } = this.services;
    const record = await profileService.profile();
    if (!activeProfileService.isMainProfileActive()) return;
    if (!record?._id) {
      this.#refused.push({ measure, value, before });
      return;
    }
    const { field } = measure;
    const part = 'part' in measure ? measure.part : undefined;
    const known = (part ? record.bloodPressure?.[part] : record[field as 'weight']) ?? null;
    const number = Number(value.toFixed(2));
    // The patient may have entered something newer meanwhile.
    if (known === number || (before !== undefined && before !== known)) return;
    const news = part ? { ...record.bloodPressure, [part]: number } : number;
    const saving = profileService.saveValue(field, news);
    this.trigger('hkValueChanged', { key: field, value: news });
    try {
      await saving;
    } catch {
      this.#refused.push({ measure, value, before: known });
      this.trigger('hkValueChanged', { key: field, value: record[field] });
    }
  }
}
