import { newKeyPair } from '../keys';
import type { Feature } from '.';

/** Creates key pairs for patients. The patient's page receives both keys, and the service stores only the public
 *  one. */
export const keys: Feature = (app) => {
  app.get('/api/v1/user-securitykey', () => newKeyPair());
  app.put<{ Body: { publicKey: string } }>('/api/v1/user-securitykey', ({ patient, body }) => {
    patient.publicKey = body.publicKey;
    return {};
  });
};
