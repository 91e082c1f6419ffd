import { config } from '../../config';
import type { UserData } from './user-data';

/** The page shows the records of whoever uses it. The link of a share and a special user show somebody else's: they need
 *  no private key, and nothing of them may stay on the device. */
export const isOwnVisit = ({ isShare }: Pick<UserData, 'isShare'>): boolean => !isShare && !config.specialUserData;
