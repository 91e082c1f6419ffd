import { readDate } from '../../localization';
import type { ShellServices } from '../services';

/** The date of a copy that is read from now on: that of the latest change of which the service has told. The time of the read
 *  would be too late: a change that is on its way bears the time at which it was sent, and the copy lacks it. */
export const copyDate = (key: string, { user }: Pick<ShellServices, 'user'>): Date =>
  readDate(user.dates[key]) ?? new Date(0);
