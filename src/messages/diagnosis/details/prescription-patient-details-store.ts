import { config } from '../../../config';
import type { Services } from '../../../shell/services';
import { ownedKeys } from '../../../shell/storage/keys';
import type { StoredValue } from '../../../shell/storage/stored-value';
import { plainCopy } from '../../../toolkit';
import type { PatientDetails } from '../../model/conclusion';

export type EnteredDetails = Required<PatientDetails>;

const ID_TYPES: EnteredDetails['idType'][] = ['id_personal', 'id_idCard', 'id_passport', 'id_insurance'];

/** Returns a complete record for the form. Missing and invalid fields get default values. */
export function completeDetails(known?: object | null): EnteredDetails {
  const values = { ...known } as Record<string, unknown>;
  const text = (name: keyof PatientDetails) => (typeof values[name] === 'string' ? values[name] : '');
  return {
    idType: ID_TYPES.find((type) => type === values.idType) ?? 'id_personal',
    idNumber: text('idNumber'),
    country: text('country'),
    city: text('city'),
    address: text('address'),
    contactEmail: text('contactEmail'),
  };
}

/** Stores the last details that the patient has entered. */
export class PrescriptionPatientDetailsStore {
  readonly #stored: StoredValue<Record<string, string>>;

  constructor({ activeProfileService, storageService }: Pick<Services, 'activeProfileService' | 'storageService'>) {
    // Each family member has separate details: a prescription must not get another member's personal number.
    const member = activeProfileService.isMainProfileActive() ? '' : `_${activeProfileService.getId()}`;
    this.#stored = storageService.own(ownedKeys.prescriptionPatientDetails, member);
  }

  GetPatientDetails(): EnteredDetails {
    const details = completeDetails(this.#stored.read());
    if (!config.featuresConfig.externalPrescriptionMailMode) details.contactEmail = '';
    return details;
  }

  Store(details: EnteredDetails): void {
    this.#stored.write({ ...plainCopy(details) });
  }
}
