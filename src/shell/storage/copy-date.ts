import { readDate } from '../../localization';
import type { ShellServices } from '../services';

/** Returns the date for a copy that is about to be read: that of the latest change that the service has reported. The
 *  time of the read would be too late. A change that is just being sent has an earlier time, so a copy without it would
 *  count as up to date. */
export const copyDate = (key: string, { user }: Pick<ShellServices, 'user'>): Date =>
  readDate(user.dates[key]) ?? new Date(0);
