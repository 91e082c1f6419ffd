import { config } from '../../../config';
import type { PatientProfile } from '../../../profile';
import type { Services } from '../../../shell/services';
import { RawService } from '../../../toolkit';
import { type MeasuredNeeds, MeasuredReadings } from './measured-readings';
import { type HealthMeasure, measures } from './measures';

declare module '../../../shell/services' {
  interface Services {
    healthKitBridge: HealthKitBridge;
  }
}

type Needs = MeasuredNeeds & Pick<Services, 'nativeShell' | 'page' | 'user'>;
type Pressure = NonNullable<PatientProfile['bloodPressure']>;

/** Milliseconds for which values from the health store are ignored after a write. The store also reports values that
 *  the application itself has written. */
const ECHO_TIME = 500;
/** Debounce in milliseconds. People often correct a blood pressure, so only the last value of a series is written to
 *  the health store. */
const PRESSURE_DELAY = 10_000;

/** Synchronizes the account holder's vital signs with the phone's health store, in both directions. */
export class HealthKitBridge extends RawService<{ hkValueChanged: { key: string; value: unknown } }> {
  healthkitAvailable = false;
  #isAsked = false;
  /** types of values that were just written to the health store; the store's reports about them are ignored */
  readonly #pending = new Set<string>();
  #pressureTimer?: ReturnType<typeof setTimeout>;

  constructor(private readonly services: Needs) {
    super();
  }

  /** Asks the user for access to the health store. Called each time that a section opens, but asks only once. */
  async requestPermissions(): Promise<void> {
    const { nativeShell, page, profileService, user } = this.services;
    const isOfUser = !config.specialUserData && !user.customData.isReadOnly;
    if (this.#isAsked || !page.isNativeShell || nativeShell.device.system === 'android' || !isOfUser) return;
    this.#isAsked = true;
    const { healthStore } = nativeShell;
    this.healthkitAvailable = await healthStore.isAvailable();
    if (!this.healthkitAvailable) return;
    const readings = new MeasuredReadings(this.services, (key, value) =>
      this.trigger('hkValueChanged', { key, value }),
    );
    profileService.bind('valueEntered', ({ field, time, value }) => {
      readings.passOver(field, value, time);
      this.trySetHealthKitValue(field, value, time);
    });
    try {
      await healthStore.requestAccess(measures.map(({ type }) => type));
    } catch {
      // Without access, the application simply doesn't use the health store.
      return;
    }
    for (const measure of measures)
      healthStore.watch(measure.type, measure.unit, (value, date) => {
        if (!this.#pending.has(measure.type)) readings.take(measure, value, date);
      });
  }

  /** Writes a value into the phone's health store. `value` must be in the unit in which the record stores it. */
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

  /** Does nothing, because there is no cached profile here. Scripts call this after they have changed the profile. */
  invalidateProfile(): void {}

  async #write(written: HealthMeasure[], values: number[], date: Date): Promise<void> {
    const { healthStore } = this.services.nativeShell;
    const [one, other] = written.map(({ type, unit }, index) => ({ type, unit, amount: values[index]! }));
    try {
      await (other ? healthStore.savePressure(one!, other, date) : healthStore.save(one!, date));
    } catch {
      // The user may have denied access. The value is stored in the record anyway.
      return;
    }
    for (const { type } of written) this.#pending.add(type);
    setTimeout(() => {
      for (const { type } of written) this.#pending.delete(type);
    }, ECHO_TIME);
  }
}
