import type { Services } from '../../shell/services';

/** Whose a connection with a doctor is, and all that was said in it: the account holder's, unless it names somebody of the
 *  family. */
export const personOf = ({ childId }: { childId?: string | null }, { user }: Pick<Services, 'user'>): string =>
  String(childId || user.id);
