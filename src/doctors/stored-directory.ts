import type { Services } from '../shell/services';
import { parseJson } from '../shell/storage/stored-value';
import type { PatientLocationData } from './model/directory-search';

const KEY = 'verifiedDoctorsData';

type Storage = Pick<Services, 'storageService'>;

/** Returns what the device has stored of the directory of doctors: the specialties and cities of each country, and the
 *  country in which the patient searches. While a family member is shown, `storageService` returns nothing for this
 *  key, and the result is undefined. */
export const readDirectory = ({ storageService }: Storage): PatientLocationData | undefined =>
  parseJson<PatientLocationData>(storageService.getItem(KEY) ?? '') ?? undefined;

export const storeDirectory = ({ storageService }: Storage, data: PatientLocationData): void =>
  storageService.setItem(KEY, JSON.stringify(data));
