import fastify from 'fastify';
import { identityRoutes, localIdentity } from '../../../service/identity';
import { World } from '../../../service/world';
import type { Environment } from '../../config';
import { PrivateKeyStore } from '../private-key/private-key-store';
import type { KeptValue } from './anonymous-upgrade';
import type { SignInPage } from './identity-page';
import { SecurityKeyService } from './security-key-service';

const keptAs = <Value>(key: string): KeptValue<Value> => ({
  read: () => JSON.parse(localStorage.getItem(key) ?? 'null') ?? undefined,
  write: (value) => localStorage.setItem(key, JSON.stringify(value)),
  remove: () => localStorage.removeItem(key),
});

/** Test fixture: starts the local service on a port of its own, for use with the real identity client. */
export async function startIdentity() {
  const world = new World();
  const { identity } = world;
  identity.onCode = () => {};
  const app = fastify();
  /** received requests in their order: the name of the operation, or method and path */
  const received: string[] = [];
  /** public keys that pages have stored on our own server */
  const publicKeys: string[] = [];
  let pairs = 0;
  app.addHook('onRequest', async ({ method, url, headers }) => {
    received.push(String(headers['x-amz-target'] ?? `${method} ${url}`).replace(/^.*\./, ''));
  });
  identityRoutes(app, world);
  app.get('/api/v1/user-securitykey/', async () => {
    pairs += 1;
    return { privateKey: `private ${pairs}`, publicKey: `public ${pairs}` };
  });
  app.put<{ Body: { publicKey: string } }>('/api/v1/user-securitykey/', async ({ body }) => {
    publicKeys.push(body.publicKey);
    return {};
  });
  const url = await app.listen({ port: 0, host: '127.0.0.1' });
  // The pages come from the same address as the service, so requests to it are not cross-origin.
  (window as unknown as { happyDOM: { setURL(url: string): void } }).happyDOM.setURL(`${url}/m-login/`);

  /** Opens a sign-in page on this device. The new page finds the data that earlier pages have stored. */
  async function openPage(environment: Environment = 'production', tenantId?: string) {
    const reports: string[] = [];
    const privateKeys = new PrivateKeyStore();
    await privateKeys.open();
    const userPool = { ...localIdentity.userPools.localhost!, tenantId };
    const page: SignInPage = {
      config: {
        vemoraEnvironment: environment,
        amazonCognitoConfig: {
          ...localIdentity,
          identityPools: { [environment]: localIdentity.identityPools.localhost },
          userPools: { [environment]: userPool },
          endpoint: { [environment]: localIdentity.endpoint!.localhost },
        },
      },
      privateKeys,
      stored: { anonymousIdentityId: keptAs('identity'), pendingAnonymousUpdate: keptAs('upgrade') },
      sessionToken: () => 'session',
      trackError: (error) => reports.push(String(error)),
      loginAppDomainUrl: url,
      texts: {
        _language: 'en',
        clientMfaCodeMismatch: 'Incorrect code',
        clientMfaInvalidPhoneNumber: 'Invalid phone number format',
      },
    };
    const service = new SecurityKeyService(page);
    service.init(url);
    return { page, service, privateKeys, reports };
  }

  return { identity, received, publicKeys, openPage, stop: () => app.close() };
}
