import { newKeyPair } from '../keys';
import type { Feature } from '.';

/** Key pairs are made here and kept by the patient; the service remembers the public half. */
export const keys: Feature = (app) => {
  app.get('/api/v1/user-securitykey', () => newKeyPair());
  app.put<{ Body: { publicKey: string } }>('/api/v1/user-securitykey', ({ patient, body }) => {
    patient.publicKey = body.publicKey;
    return {};
  });
};
