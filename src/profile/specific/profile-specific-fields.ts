import { texts } from '../../localization';
import { RawService } from '../../toolkit';
import { bloodTypeOf } from '../home/person-facts';
import type { PatientProfile } from '../model/patient-profile';

export interface BloodType {
  id: number;
  type: NonNullable<PatientProfile['bloodType']> | null;
  rhesusFactor: 0 | 1 | null;
  text: string;
}

/** Health fields that `ProfileSpecificFields` adds to a view model. */
export interface HealthFields {
  eyeColor: string;
  hairColor: string;
  bloodType?: PatientProfile['bloodType'];
  rhesusFactor?: PatientProfile['rhesusFactor'];
}

export interface HealthEntries extends HealthFields {
  bloodTypes: BloodType[];
  selectedBloodType: BloodType | null;
}

export interface PropertyValuePair {
  propertyName: keyof PatientProfile;
  value: unknown;
}

const eyes = ['Black', 'Blue', 'Brown', 'Gray', 'Green', 'Hazel', 'Violet'];
/** Hair colours as they are stored. Even the wrong spelling "Chesnut" must stay, because all applications of the
 *  service store it. */
const hair = ['Black', 'Brown', 'Blond', 'Auburn', 'Chesnut', 'Red', 'Gray', 'White'];

/** Returns the name of a stored colour in the user's language. The key in `texts` is the colour in lower case. */
const textOf = (color: string): string => String(texts[color.toLowerCase() as keyof typeof texts]);

const choicesOf = (colors: string[]) => [
  { value: '', text: texts.notSet },
  ...colors.map((value) => ({ value, text: textOf(value) })),
];

export const eyeColors = () => choicesOf(eyes);
export const hairColors = () => choicesOf(hair);

const bloodTypes = (): BloodType[] => {
  const types = (['O', 'A', 'B', 'AB'] as const).flatMap((type) => [
    { type, rhesusFactor: 0 as const, text: `+ ${type}` },
    { type, rhesusFactor: 1 as const, text: `- ${type}` },
  ]);
  return [{ type: null, rhesusFactor: null, text: texts.notSet }, ...types].map((entry, id) => ({ id, ...entry }));
};

/** Default health fields of the profile. A clinic's script can replace this object. */
export class ProfileSpecificFields extends RawService {
  /** Adds functions to `viewModel` that return the health fields as text. Only a clinic's own markup on the profile's
   *  first screen calls these functions. */
  initializeView(viewModel: Partial<HealthFields>): void {
    const colorOf = (color?: string) => (color ? textOf(color) : texts.notSet);
    Object.assign(viewModel, {
      getBloodTypeFormated: () => bloodTypeOf(viewModel) || texts.notSet,
      getEyeColorFormated: () => colorOf(viewModel.eyeColor),
      getHairColorFormated: () => colorOf(viewModel.hairColor),
    });
  }

  initializeBase(viewModel: Partial<HealthFields>, record: PatientProfile): void {
    const { bloodType, eyeColor, hairColor, rhesusFactor } = record;
    Object.assign(viewModel, { eyeColor: eyeColor ?? '', hairColor: hairColor ?? '', bloodType, rhesusFactor });
  }

  initializeEdit(viewModel: HealthEntries, { bloodType, rhesusFactor }: PatientProfile): void {
    viewModel.bloodTypes = bloodTypes();
    viewModel.selectedBloodType = this.getSelectedBloodType(viewModel, bloodType, rhesusFactor);
  }

  getSelectedBloodType(
    { bloodTypes }: HealthEntries,
    type: PatientProfile['bloodType'],
    rhesusFactor: PatientProfile['rhesusFactor'],
  ): BloodType | null {
    const known = bloodTypes.find((entry) => entry.type === type && entry.rhesusFactor === rhesusFactor);
    return known ?? bloodTypes[0] ?? null;
  }

  rebind(viewModel: Partial<HealthFields>, record: PatientProfile): void {
    this.initializeBase(viewModel, record);
  }

  getPropertyValues({ eyeColor, hairColor, selectedBloodType }: HealthEntries): PropertyValuePair[] {
    return [
      { propertyName: 'eyeColor', value: eyeColor },
      { propertyName: 'hairColor', value: hairColor },
      { propertyName: 'bloodType', value: selectedBloodType?.type ?? null },
      { propertyName: 'rhesusFactor', value: selectedBloodType?.rhesusFactor ?? null },
    ];
  }

  /** Called last when the form is made, so that a clinic's script can change everything in it. */
  initializeEditAfter?(viewModel: HealthEntries, record: PatientProfile): void;

  /** Resolves with true if the form must not be saved. The clinic's script shows the reason. */
  hasValidationError?(viewModel: HealthEntries): Promise<boolean>;
}
