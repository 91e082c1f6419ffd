import { collection } from '../entities/kinds';
import type { Feature } from '.';

export const profile: Feature = (app) => {
  /** That of the account's owner, whoever of the family is active. */
  app.get('/api/v1/parentProfile', ({ patient }) => ({ profile: collection(patient, 'profile').records[0] }));
};
