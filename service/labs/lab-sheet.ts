import type { LabSheetScan } from '../../src/profile/model/lab-results';
import { inLanguage, text } from '../demo/texts';

/** Result of every scan, because this service can't read pictures. */
const sheet = {
  name: text('Blood and urine', 'Blut und Urin', 'Кръв и урина'),
  values: [
    [text('Glucose', 'Glukose', 'Глюкоза'), '5.4 mmol/L'],
    [text('Creatinine', 'Kreatinin', 'Креатинин'), '71 µmol/L'],
    [text('Sedimentation rate', 'Blutsenkung', 'СУЕ'), '14 mm/h'],
    // This is the glucose in the urine. Like a real lab sheet, this one doesn't say so: the reader only knows it
    // because the line stands after the blood values.
    [text('Glucose', 'Glukose', 'Глюкоза'), '0.3 mmol/L'],
    [text('pH', 'pH-Wert', 'pH'), '6'],
  ] as const,
};

export const labSheet = (language: string): LabSheetScan => ({
  name: inLanguage(sheet.name, language),
  values: sheet.values.map(([name, value]) => ({
    name: inLanguage(name, language),
    value: language === 'en' ? value : value.replace('.', ','),
  })),
});
