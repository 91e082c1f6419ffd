import type { Services } from '../../shell/services';

/** Returns the id of the person to whom a connection and its messages belong: the family member that it names, or else
 *  the account holder. */
export const personOf = ({ childId }: { childId?: string | null }, { user }: Pick<Services, 'user'>): string =>
  String(childId || user.id);
