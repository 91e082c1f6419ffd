/*
 * Runs the page that adds measurements to the simulated health store and deletes them. A submitted
 * form becomes samples in the store, which then calls `show` to build the table anew from the
 * stored list. The handlers don't change the rows themselves, so the table also follows changes
 * made in other windows.
 */
import { addSamples, onSamplesChanged, readSamples, removeSamples, type Sample } from './samples';

const PREFIX = 'HKQuantityTypeIdentifier';
const POUNDS = 2.20462262185;

/** Label and unit that the table shows for each measured value, by the phone's name for the value. The unit of a stored
 *  sample can differ: see `units`. */
const names: Record<string, [name: string, unit: string]> = {
  HeartRate: ['Pulse', 'bpm'],
  BloodPressureSystolic: ['Blood pressure', 'mmHg'],
  BodyMass: ['Weight', 'kg'],
  Height: ['Height', 'in'],
  BodyTemperature: ['Temperature', '°F'],
  RespiratoryRate: ['Breaths', 'per minute'],
  BloodGlucose: ['Glucose', 'mg/dL'],
};
/**
 * Units in which samples are stored. A name without an entry gets `mmHg`.
 */
const units: Record<string, string> = { HeartRate: 'count/min', BodyMass: 'lb' };

const find = <Name extends keyof HTMLElementTagNameMap>(name: Name) => document.querySelector(name)!;
const say = (text: string) => {
  document.querySelector('#news')!.textContent = text;
};

for (const form of document.forms)
  form.onsubmit = (event) => {
    event.preventDefault();
    const date = new Date().toISOString();
    const source = form.dataset.source!;
    const inputs = [...form.querySelectorAll('input')];
    addSamples(
      ...inputs.map(({ name, valueAsNumber }) => {
        const amount = name === 'BodyMass' ? valueAsNumber * POUNDS : valueAsNumber;
        return { type: PREFIX + name, unit: units[name] ?? 'mmHg', amount, date, source };
      }),
    );
    say(`${source}: ${inputs.map(({ value }) => value).join('/')}`);
    // Fills in a value near the usual one, as a suggestion for the next measurement.
    for (const input of inputs) {
      const step = Number(input.step || 1);
      // With a default of 70 and a step of 1, the suggestion lies between 70 and 81. Rounding
      // removes the binary remainders that steps such as 0.1 leave.
      input.value = String(Number((Number(input.defaultValue) + step * Math.floor(12 * Math.random())).toFixed(1)));
    }
  };

/** Creates the table row of a measurement. A blood pressure has two samples. */
function rowOf(samples: Sample[]): HTMLTableRowElement {
  // The first sample gives the row its label. `names` has no diastolic entry, so the systolic
  // value must come first.
  const [{ date, source, type }] = samples as [Sample];
  const [name, unit] = names[type.replace(PREFIX, '')]!;
  // A weight entered as 80 kg is stored as about 176.37 pounds and becomes 80 again here.
  const values = samples.map(({ amount }) => Number((unit === 'kg' ? amount / POUNDS : amount).toFixed(1)));
  const text = `${values.join('/')} ${unit}`;
  const time = new Date(date);
  const isToday = time.toDateString() === new Date().toDateString();
  const when = isToday ? time.toLocaleTimeString('en-GB') : time.toLocaleDateString('en-GB');
  const row = document.createElement('tr');
  for (const cell of [when, name, text, source]) row.insertCell().textContent = cell;
  const button = document.createElement('button');
  button.textContent = 'Delete';
  button.setAttribute('aria-label', `Delete ${name} ${text}`);
  button.onclick = () => {
    // Read before the removal, because `removeSamples` rebuilds the table before it returns, and
    // this row is then no longer part of it.
    const place = row.rowIndex - 1;
    removeSamples(({ id }) => samples.some((sample) => sample.id === id));
    say(`Deleted: ${name} ${text}`);
    const { rows } = find('tbody');
    // The focused button is gone with its row, so the focus moves to the row that took its place.
    // If the last of three rows is deleted, place 2 becomes 1; in an empty table, the first input
    // gets the focus.
    (rows[Math.min(place, rows.length - 1)]?.querySelector('button') ?? find('input')).focus();
  };
  row.insertCell().append(button);
  return row;
}

function show(): void {
  const measurements = new Map<string, Sample[]>();
  for (const sample of readSamples()) {
    // Samples saved together share these three values, so 120 and 80 in `mmHg` become one row,
    // "120/80 mmHg". The sort by date is stable and keeps their order.
    const key = `${sample.date} ${sample.source} ${sample.unit}`;
    measurements.set(key, [...(measurements.get(key) ?? []), sample]);
  }
  const rows = [...measurements.values()].map(rowOf);
  find('tbody').replaceChildren(...rows);
  find('table').hidden = !rows.length;
  document.querySelector<HTMLElement>('#samples-none')!.hidden = rows.length > 0;
}

onSamplesChanged(show);
show();
