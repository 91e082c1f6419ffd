import { config } from '../../config';
import type { UserData } from './user-data';

/** False if the page shows somebody else's health records. Such records may be stored only until the browser tab is
 *  closed. */
export const isOwnVisit = ({ isShare }: Pick<UserData, 'isShare'>): boolean => !isShare && !config.specialUserData;
