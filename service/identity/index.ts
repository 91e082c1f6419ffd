import type { Feature } from '../features';
import { localIdentity } from './configuration';
import { identityPool } from './identity-pool';
import { ServiceError } from './service-error';
import { userPool } from './user-pool';

export { authenticatorCode } from './authenticator';
export { localIdentity } from './configuration';
export { IdentityStore } from './identity-store';

/** JSON that came from outside goes in: each operation names the fields that it reads. */
type Operations = Record<string, (request: never, session: string) => object>;

/** The hosted identity service: one address, and a header that names the operation. */
export const identityRoutes: Feature = (app, { identity }) => {
  const { pool, keyTable } = identityPool(identity);
  const services: Record<string, Operations> = {
    AWSCognitoIdentityProviderService: userPool(identity),
    AWSCognitoIdentityService: pool,
    DynamoDB_20120810: keyTable,
  };

  app.register(async (scope) => {
    scope.addContentTypeParser(/^application\/x-amz-json/, { parseAs: 'string' }, (_request, body, done) =>
      done(null, JSON.parse(body as string)),
    );
    scope.setErrorHandler((error, _request, reply) => {
      if (!(error instanceof ServiceError)) throw error;
      return reply.code(400).send({ __type: error.code, message: error.message });
    });
    scope.post(localIdentity.endpoint!.localhost!, async ({ headers, body }) => {
      const [service = '', name = ''] = String(headers['x-amz-target']).split('.');
      const operation = services[service]?.[name];
      if (!operation) throw new ServiceError('UnknownOperationException', `${service}.${name}`);
      return operation(body as never, String(headers['x-amz-security-token']));
    });
  });
};
