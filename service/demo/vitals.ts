import { LONGEST_HISTORY } from '../../src/profile/model/value-history';
import { archived } from '../entities/vital-archive';
import { daysAgo } from './texts';

// Values are given in kilograms, °C and mmol/L, as people enter them. The service stores US units.
const toStored =
  (factor: number, offset = 0) =>
  (value: number) =>
    Math.round((value * factor + offset) * 100) / 100;
const pounds = toStored(2.20462262185);
const fahrenheit = toStored(1.8, 32);
const milligrams = toStored(18.018018);

const tenths = (value: number) => Math.round(value * 10) / 10;

/** Returns a small variation, which is the same after each start. */
const wave = (step: number, size: number) => Math.sin(step * 1.7) * size;

/** Returns a list of former values, the oldest first. */
const readings = (count: number, everyDays: number, valueAt: (step: number) => object) =>
  Array.from({ length: count }, (_, step) => ({
    ...valueAt(step),
    dateChanged: daysAgo((count - step) * everyDays, 7, 30),
  }));

/** Returns nine o'clock today, or the time ten minutes ago if that is earlier, minus `minutesBefore`. */
function thisMorning(minutesBefore = 0): string {
  const time = Math.min(new Date().setHours(9, 0, 0, 0), Date.now() - 600_000);
  return new Date(time - minutesBefore * 60_000).toISOString();
}

const weight = (value: number) => ({ oldValue: pounds(tenths(value)) });
const temperature = (value: number) => ({ oldValue: fahrenheit(tenths(value)) });
const glucose = (value: number) => ({ oldValue: milligrams(tenths(value)) });
const whole = (value: number) => ({ oldValue: Math.round(value) });
const pressure = (systolic: number, diastolic: number) => ({
  oldSystolic: Math.round(systolic),
  oldDiastolic: Math.round(diastolic),
});

/** Martha's blood pressure on the last ten days. It falls because of her treatment, and her diary contains the same
 *  values. */
export const LATEST_PRESSURES: [systolic: number, diastolic: number][] = [
  [141, 89],
  [139, 88],
  [140, 86],
  [136, 87],
  [137, 85],
  [133, 86],
  [134, 83],
  [131, 84],
  [130, 82],
  [128, 81],
];

const beforeTreatment = (step: number) => pressure(150 - step * 0.06 + wave(step, 5), 94 - step * 0.03 + wave(step, 3));

/** Vital signs of Martha, 58, over two years. Values that her doctor asks for are measured more often. */
export const marthasVitals = () => ({
  weight: pounds(69),
  oldWeights: readings(52, 14, (step) => weight(73.9 - step * 0.09 + wave(step, 0.3))),
  height: 65.7,
  bodyTemperature: fahrenheit(36.6),
  oldBodyTemperatures: readings(12, 60, (step) => temperature(step === 8 ? 38.5 : 36.6 + wave(step, 0.2))),
  pulseRate: 68,
  oldPulseRates: [
    ...readings(104, 7, (step) => whole(74 - step * 0.05 + wave(step, 4))),
    { ...whole(70), dateChanged: thisMorning() },
  ],
  respiratoryRate: 15,
  oldRespiratoryRates: readings(12, 60, (step) => whole(15 + (step % 2))),
  bloodGlucose: milligrams(5.3),
  oldBloodGlucoses: readings(24, 30, (step) => glucose(5.9 - step * 0.02 + wave(step, 0.2))),
  bloodPressure: { systolic: 128, diastolic: 81 },
  oldBloodPressures: [
    ...readings(150, 5, beforeTreatment).slice(0, -2),
    // The date of an old value isn't the day on which it was measured, but the day on which the next value replaced it.
    // So each entry gets the value of the day before.
    ...readings(10, 1, (step) => (step ? pressure(...LATEST_PRESSURES[step - 1]!) : beforeTreatment(149))),
    // Martha has measured twice today.
    { ...pressure(...LATEST_PRESSURES.at(-1)!), dateChanged: thisMorning(120) },
    { ...pressure(131, 83), dateChanged: thisMorning() },
  ],
});

/** Vital signs of Sofie, who is 16 and still growing. */
export const sofiesVitals = () => ({
  weight: pounds(54),
  oldWeights: readings(24, 30, (step) => weight(45.8 + step * 0.34 + wave(step, 0.2))),
  height: 64.2,
  bodyTemperature: fahrenheit(36.8),
  oldBodyTemperatures: readings(10, 70, (step) => temperature(step % 4 === 2 ? 38.8 : 36.7 + wave(step, 0.2))),
  pulseRate: 74,
  oldPulseRates: readings(12, 60, (step) => whole(76 + wave(step, 4))),
  bloodPressure: { systolic: 112, diastolic: 70 },
  oldBloodPressures: readings(4, 180, (step) => pressure(108 + step, 68 + (step % 2))),
});

/** Hours at which Ingrid measures her blood sugar. In two years, this makes more values than a profile can hold, so the
 *  older ones are in the archive. */
const HOURS = [7, 12, 18, 22];
const DIARY_DAYS = 730;
let diary: { oldValue: number; dateChanged: string }[] | undefined;

function glucoseDiary() {
  const now = new Date();
  const at = (day: number, hour: number) =>
    new Date(now.getFullYear(), now.getMonth(), now.getDate() - DIARY_DAYS + day, hour);
  diary ??= Array.from({ length: DIARY_DAYS + 1 }, (_, day) =>
    HOURS.map((hour) => ({ day, hour, date: at(day, hour) })),
  )
    .flat()
    .filter(({ date }) => date < now)
    .map(({ date, day, hour }, step) => ({
      ...glucose(9 - day * 0.0017 + wave(step, 0.9) + (hour === 18 ? 0.6 : 0)),
      dateChanged: date.toISOString(),
    }));
  return diary;
}

/** Vital signs of Ingrid, 84, who has high blood pressure and diabetes. */
export const ingridsVitals = () => ({
  weight: pounds(62.5),
  oldWeights: readings(24, 30, (step) => weight(65.8 - step * 0.14 + wave(step, 0.4))),
  height: 62.6,
  bodyTemperature: fahrenheit(36.4),
  oldBodyTemperatures: readings(6, 120, (step) => temperature(36.4 + wave(step, 0.2))),
  pulseRate: 72,
  oldPulseRates: readings(52, 14, (step) => whole(76 + wave(step, 5))),
  bloodGlucose: milligrams(7.7),
  oldBloodGlucoses: glucoseDiary().slice(-LONGEST_HISTORY),
  bloodPressure: { systolic: 142, diastolic: 78 },
  oldBloodPressures: readings(104, 7, (step) =>
    pressure(158 - step * 0.15 + wave(step, 7), 84 - step * 0.05 + wave(step, 4)),
  ),
});

export const ingridsArchive = () => archived('oldBloodGlucoses', glucoseDiary().slice(0, -LONGEST_HISTORY));
