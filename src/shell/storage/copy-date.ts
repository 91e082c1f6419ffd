import { readDate } from '../../localization';
import type { ShellServices } from '../services';

/** Returns when a collection was last changed, as far as the page knows. When a copy of the collection is stored on
 *  this device, it gets this date and not the time at which it is stored. Otherwise, a change that was saved while the
 *  collection was being loaded would look older than the copy, and the copy wouldn't be renewed although it lacks this
 *  change. */
export const copyDate = (key: string, { user }: Pick<ShellServices, 'user'>): Date =>
  readDate(user.dates[key]) ?? new Date(0);
