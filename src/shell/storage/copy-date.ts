import { readDate } from '../../localization';
import type { ShellServices } from '../services';

/** Returns when a collection was last changed, as far as the page knows. A copy of the collection that is stored on
 *  this device gets this date. With the time of storing, a change that was saved while the collection was being loaded
 *  would look older than the copy, and the copy wouldn't be renewed. */
export const copyDate = (key: string, { user }: Pick<ShellServices, 'user'>): Date =>
  readDate(user.dates[key]) ?? new Date(0);
