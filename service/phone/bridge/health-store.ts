/*
 * Answers the application's health calls from the sample list that the `/health` page also uses.
 * Each save call turns its arguments into samples for `addSamples`, and a monitor reads the list
 * again after every change, so a value saved by the application also reaches its own monitors.
 */
import type { Plugins } from '../../../src/platform/native-shell/plugins';
import { addSamples, onSamplesChanged, readSamples, type Sample } from '../health/samples';

const SOURCE = 'Vemora';

/** Adds a sample without converting its unit, because all samples have the units that the application reads. */
const write = (type: string, unit: string, amount: number, date: Date, done: () => void) => {
  addSamples({ type, unit, amount, date: date.toISOString(), source: SOURCE });
  done();
};

/** Simulated health store of an iPhone. The page `/health` adds measurements to it. */
export const healthkit: NonNullable<Plugins['plugins']>['healthkit'] = {
  available: (done) => done(true),
  requestAuthorization: (_types, done) => done(),
  monitorSampleType({ sampleType }, changed) {
    let told: Sample | undefined;
    const tell = () => {
      const newest = readSamples().find(({ type }) => type === sampleType);
      // Changes of other types call this too, so an unchanged newest id ends it. With no sample at
      // the start both ids are undefined and `changed` isn't called; once the last sample is
      // deleted, it is called with undefined.
      if (newest?.id === told?.id) return;
      told = newest;
      changed(newest && { quantity: newest.amount, startDate: newest.date, endDate: newest.date });
    };
    onSamplesChanged(tell);
    // Reports the present value too, but only after the caller's own code has finished.
    setTimeout(tell);
  },
  saveWeight: ({ amount, date, unit }, done) => write('HKQuantityTypeIdentifierBodyMass', unit, amount, date, done),
  saveHeight: ({ amount, date, unit }, done) => write('HKQuantityTypeIdentifierHeight', unit, amount, date, done),
  saveQuantitySample: ({ amount, sampleType, startDate, unit }, done) =>
    write(sampleType, unit, amount, startDate, done),
  saveCorrelation({ samples, startDate }, done) {
    const date = startDate.toISOString();
    // One call for all parts, so that listeners run once and find them together.
    addSamples(
      ...samples.map(({ amount, sampleType, unit }) => ({ type: sampleType, unit, amount, date, source: SOURCE })),
    );
    done();
  },
};
