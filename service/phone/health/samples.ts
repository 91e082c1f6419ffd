/** Measurement in the simulated health store, from a device or from an application. */
export interface Sample {
  id: string;
  /** type of the measured value, as the phone names it */
  type: string;
  unit: string;
  amount: number;
  /** date and time as an ISO text */
  date: string;
  source: string;
}

const KEY = 'phone.health';
const handlers: (() => void)[] = [];

/** Returns all samples, the newest first. */
export const readSamples = (): Sample[] =>
  (JSON.parse(localStorage.getItem(KEY) ?? '[]') as Sample[]).toSorted((one, other) =>
    other.date.localeCompare(one.date),
  );

function write(samples: Sample[]): void {
  localStorage.setItem(KEY, JSON.stringify(samples));
  for (const tell of handlers) tell();
}

export const addSamples = (...samples: Omit<Sample, 'id'>[]): void =>
  write([...samples.map((sample) => ({ id: crypto.randomUUID(), ...sample })), ...readSamples()]);

export const removeSamples = (isRemoved: (sample: Sample) => boolean): void =>
  write(readSamples().filter((sample) => !isRemoved(sample)));

/** Calls `tell` after each change, also after changes in another window. */
export function onSamplesChanged(tell: () => void): void {
  handlers.push(tell);
  addEventListener('storage', ({ key }) => key === KEY && tell());
}
