import { readDate } from '../../localization';
import type { ShellServices } from '../services';

/** Returns the date for a collection that is about to be read: the time of its latest change that the service has
 *  reported. The time of the read can't be used. A change may have been made before the read, but reach the service
 *  after it. The collection would then lack that change, and still count as up to date. */
export const copyDate = (key: string, { user }: Pick<ShellServices, 'user'>): Date =>
  readDate(user.dates[key]) ?? new Date(0);
