import { format, texts } from '../../localization';
import { latinNumber, readNumber } from '../../shell/forms/read-number';
import { writeNumber } from '../../shell/forms/write-number';
import { RawService } from '../../toolkit';
import { displayUnitOf, keepUnitSettings, type UnitSettings } from '../display-units';
import type { DisplayUnit, VitalSigns } from '../model/vital-signs';
import type { valueConverter as converter } from '../rules/value-converter';

declare module '../../shell/services' {
  interface Services {
    weightHeightService: WeightHeightService;
  }
}

/** Entries for weight and height in a form, as the user has typed them. */
export interface WeightHeightEntries {
  weight: string;
  weightUnit: DisplayUnit;
  /** in feet or centimetres */
  height: string;
  /** inches in addition to the feet */
  heightInches: string;
  heightUnit: DisplayUnit;
  /** The exact weight and height, each with the rounded text that the application has written into its field. If the
   *  text is still the same when the user saves, the exact value is saved instead of the rounded one. */
  shownWeight?: ShownMeasure;
  shownHeight?: ShownMeasure;
}

interface ShownMeasure {
  stored: number | null;
  text: string;
}

type Measures = Pick<VitalSigns, 'weight' | 'weightUnit' | 'height' | 'heightUnit'>;
type Check = { success: true } | { success: false; message: string };

const FEET = [1, 7] as const;
const CENTIMETRES = [30, 250] as const;

/** Reads a number. An empty entry is 0, and an unreadable one is NaN, because a guess could be wrong. */
const read = (text: string): number => (text.trim() ? (readNumber(text) ?? Number.NaN) : 0);

/** Splits entries such as "5'10.5" or "5.10" into feet and inches. */
const readFeet = (feet: string, inches: string): [feet: number, inches: number] => {
  const [, whole = feet, rest = ''] = /^([^'.,]*)['.,](.*?)["″”]?$/.exec(feet.trim()) ?? [];
  // 12 or more can't be inches: "1.80" is meant in metres.
  return [read(whole), read(rest) < 12 ? read(rest || inches) : Number.NaN];
};

/** Returns a number in Latin digits, with "'" as the sign for feet. */
export const tidyMeasure = (text: string): string => latinNumber(text).replace(/[’′]/g, "'");

/** Converts weight and height between a form's entries and the stored pounds and inches. All forms share this service,
 *  and call `setViewModel` before they use it. */
export class WeightHeightService extends RawService {
  allowUserToChangeUnits = false;
  viewModel!: WeightHeightEntries;

  constructor(readonly valueConverter: typeof converter) {
    super();
  }

  initConfig(flag?: UnitSettings): void {
    this.allowUserToChangeUnits = flag?.allowUserToChangeUnits ?? false;
    keepUnitSettings(flag);
  }

  setViewModel(viewModel: WeightHeightEntries): this {
    this.viewModel = viewModel;
    return this;
  }

  getSelectedWeightUnit(record: Measures): DisplayUnit {
    return displayUnitOf(record, 'weightUnit');
  }

  getSelectedHeightUnit(record: Measures): DisplayUnit {
    return displayUnitOf(record, 'heightUnit');
  }

  initWeight(record: Measures): void {
    this.viewModel.weightUnit = this.getSelectedWeightUnit(record);
    this.#showWeight(record.weight);
  }

  initHeight(record: Measures): void {
    this.viewModel.heightUnit = this.getSelectedHeightUnit(record);
    this.#showHeight(record.height);
  }

  /** Changes the unit of the weight and converts the typed number. An unreadable entry stays as it is. */
  selectImperialWeight(isImperial: boolean): void {
    if (isImperial === (this.viewModel.weightUnit === 0)) return;
    const pounds = this.preparedWeight();
    const isReadable = this.validateWeight().success;
    this.viewModel.weightUnit = isImperial ? 0 : 1;
    if (isReadable) this.#showWeight(pounds);
  }

  selectImperialHeight(isImperial: boolean): void {
    if (isImperial === (this.viewModel.heightUnit === 0)) return;
    const inches = this.preparedHeight();
    const isReadable = !this.#readHeight().some(Number.isNaN);
    this.viewModel.heightUnit = isImperial ? 0 : 1;
    if (isReadable) this.#showHeight(inches);
  }

  /** Accepts an empty weight and every number that isn't negative. Unlike the height, the weight has no upper limit. */
  validateWeight(): Check {
    return read(this.viewModel.weight) >= 0 ? { success: true } : { success: false, message: texts.enterNumericValue };
  }

  validateHeight(): Check {
    const { heightUnit } = this.viewModel;
    const [feet, inches] = this.#readHeight();
    if (Number.isNaN(feet + inches))
      return { success: false, message: heightUnit === 0 ? texts.enterFeetAndInches : texts.enterNumericValue };
    const value = feet || inches / 12;
    const [least, most] = heightUnit === 0 ? FEET : CENTIMETRES;
    if (value && (value < least || value > most)) {
      const text = heightUnit === 0 ? texts.feetValidationMessage : texts.meterValidationMessage;
      return { success: false, message: format(text, least, most) };
    }
    if (heightUnit === 0 && inches < 0) return { success: false, message: texts.inchValidationMessage };
    return { success: true };
  }

  /** Returns the weight in pounds. */
  preparedWeight(): number | null {
    const { shownWeight, weight, weightUnit } = this.viewModel;
    if (shownWeight?.text === weight) return shownWeight.stored;
    const typed = read(weight);
    if (!typed) return null;
    return weightUnit === 0 ? typed : this.valueConverter.kgToLb(typed);
  }

  /** Returns the height in inches. */
  preparedHeight(): number | null {
    const { valueConverter, viewModel } = this;
    if (viewModel.shownHeight?.text === heightTextOf(viewModel)) return viewModel.shownHeight.stored;
    if (viewModel.heightUnit === 0) return valueConverter.getHeightInInches(...this.#readHeight()) || null;
    const typed = read(viewModel.height);
    return typed ? valueConverter.metersToInches(typed / 100) : null;
  }

  /** Returns feet and inches, or centimetres and 0. */
  #readHeight(): [feet: number, inches: number] {
    const { height, heightInches, heightUnit } = this.viewModel;
    return heightUnit === 0 ? readFeet(height, heightInches) : [read(height), 0];
  }

  #showWeight(stored?: number | null): void {
    const { valueConverter, viewModel } = this;
    const pounds = stored || 0;
    viewModel.weight = writeNumber(viewModel.weightUnit === 0 ? pounds : valueConverter.lbToKg(pounds));
    viewModel.shownWeight = { stored: stored || null, text: viewModel.weight };
  }

  #showHeight(stored?: number | null): void {
    const { valueConverter, viewModel } = this;
    const { feet, inches } = valueConverter.inchesToFeetAndInches(stored);
    const isImperial = viewModel.heightUnit === 0;
    viewModel.height = writeNumber(isImperial ? feet : valueConverter.inchesToCentimeters(stored ?? 0));
    viewModel.heightInches = writeNumber(isImperial ? inches : null);
    viewModel.shownHeight = { stored: stored || null, text: heightTextOf(viewModel) };
  }
}

const heightTextOf = ({ height, heightInches }: WeightHeightEntries): string => `${height} ${heightInches}`;
