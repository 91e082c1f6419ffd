import { texts } from '../../../localization';
import { displayUnitOf, type PatientProfile } from '../../../profile';
import { unitConverter } from '../../../shell/helpers/unit-converter';

/** Returns the height as text, such as "178 cm" or "5 ft 10 in". Empty if it isn't known. */
export function heightText(record: PatientProfile): string {
  const { height } = record;
  if (!height) return '';
  if (displayUnitOf(record, 'heightUnit') === 1)
    return `${unitConverter.inchesToCentimeters(height)} ${texts.heightCm}`;
  const { feet, inches } = unitConverter.inchesToFeetAndInches(height);
  return [feet && `${feet} ${texts.heightFt}`, inches && `${inches} ${texts.heightIn}`].filter(Boolean).join(' ');
}
