import { config } from '../../config';
import type { UserData } from './user-data';

/** False if the page shows somebody else's health records, which must not be stored on the device. */
export const isOwnVisit = ({ isShare }: Pick<UserData, 'isShare'>): boolean => !isShare && !config.specialUserData;
