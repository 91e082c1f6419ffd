import type { Services } from '../shell/services';
import { parseJson } from '../shell/storage/stored-value';
import type { PatientLocationData } from './model/directory-search';

const KEY = 'verifiedDoctorsData';

type Storage = Pick<Services, 'storageService'>;

/** Returns the cached directory, with the country in which the patient searches. Only the account holder has a cached
 *  directory. */
export const readDirectory = ({ storageService }: Storage): PatientLocationData | undefined =>
  parseJson<PatientLocationData>(storageService.getItem(KEY) ?? '') ?? undefined;

export const storeDirectory = ({ storageService }: Storage, data: PatientLocationData): void =>
  storageService.setItem(KEY, JSON.stringify(data));
