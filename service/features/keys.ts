import { newKeyPair } from '../keys';
import type { Feature } from '.';

/** Creates key pairs for patients. The private key stays with the patient; the service stores only the public key. */
export const keys: Feature = (app) => {
  app.get('/api/v1/user-securitykey', () => newKeyPair());
  app.put<{ Body: { publicKey: string } }>('/api/v1/user-securitykey', ({ patient, body }) => {
    patient.publicKey = body.publicKey;
    return {};
  });
};
