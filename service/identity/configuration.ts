import type { PageConfiguration } from '../../src/config';

/** Value of `amazonCognitoConfig` in pages from this service. */
export const localIdentity: PageConfiguration['amazonCognitoConfig'] = {
  region: 'local',
  identityPools: { localhost: 'local:00000000-0000-4000-8000-000000000000' },
  userPools: { localhost: { id: 'local_Patients', appClientId: 'patients' } },
  dynamoDbTables: { localhost: 'PrivateDataLocalhost' },
  endpoint: { localhost: '/identity' },
};
