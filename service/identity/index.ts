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

/** Signed requests hold for a quarter of an hour. */
const LIFETIME = 900_000;

/** `time` as signatures write it: "20260304T050607Z". */
function checkTime(time: string): void {
  const signed = Date.parse(time.replace(/^(....)(..)(..T..)(..)/, '$1-$2-$3:$4:'));
  if (Math.abs(Date.now() - signed) > LIFETIME)
    throw new ServiceError('com.amazon.coral.service#InvalidSignatureException', 'Signature expired');
}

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
      if (headers['x-amz-date']) checkTime(String(headers['x-amz-date']));
      return operation(body as never, String(headers['x-amz-security-token']));
    });
  });
};
