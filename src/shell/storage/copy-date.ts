import { readDate } from '../../localization';
import type { ShellServices } from '../services';

/** Returns the date for a new copy of a collection. The present time would hide changes that reach the service late. */
export const copyDate = (key: string, { user }: Pick<ShellServices, 'user'>): Date =>
  readDate(user.dates[key]) ?? new Date(0);
