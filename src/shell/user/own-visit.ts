import { config } from '../../config';
import type { UserData } from './user-data';

/** Returns whether the page shows the user's own records. Shared records, and records that the site opens with
 *  `specialUserData`, belong to somebody else. They need no private key, and nothing of them may be stored on the
 *  device. */
export const isOwnVisit = ({ isShare }: Pick<UserData, 'isShare'>): boolean => !isShare && !config.specialUserData;
