import type { Feature } from '../features';
import { localIdentity } from './configuration';
import { identityPool } from './identity-pool';
import { ServiceError } from './service-error';
import { userPool } from './user-pool';

export { authenticatorCode } from './authenticator';
export { localIdentity } from './configuration';
export { IdentityStore } from './identity-store';

/** Operations by name. Each one declares the type of the JSON that it receives. */
type Operations = Record<string, (request: never, session: string) => object>;

/** Time in milliseconds for which a signed request is valid. */
const LIFETIME = 900_000;

/** Throws if a request was signed too long ago, or if its `time` lies too far in the future. `time` has the format of
 *  signatures: "20260304T050607Z". */
function checkTime(time: string): void {
  const signed = Date.parse(time.replace(/^(....)(..)(..T..)(..)/, '$1-$2-$3:$4:'));
  if (Math.abs(Date.now() - signed) > LIFETIME)
    throw new ServiceError('com.amazon.coral.service#InvalidSignatureException', 'Signature expired');
}

/** Stands in for the hosted identity service. It has a single address, and a header names the operation. */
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
