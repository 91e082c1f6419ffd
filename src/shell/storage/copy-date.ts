import { readDate } from '../../localization';
import type { ShellServices } from '../services';

/** Returns when a collection was last changed, as far as the page knows. New copies get this date, because the present
 *  time would hide changes that are saved during the read. */
export const copyDate = (key: string, { user }: Pick<ShellServices, 'user'>): Date =>
  readDate(user.dates[key]) ?? new Date(0);
