import { randomUUID } from 'node:crypto';
import { localIdentity } from './configuration';
import { type IdentityStore, type KeyItem, newIdentity } from './identity-store';
import { ServiceError } from './service-error';

/** Token of a sign-in, by its provider. Devices without an account send none. */
type Logins = Record<string, string>;

interface Table {
  TableName: string;
}

const ourPool = `/${localIdentity.userPools.localhost!.id}`;
const OTHER_PROVIDERS = ['accounts.google.com', 'appleid.apple.com', 'graph.facebook.com'];

/** Operations for identities, and for the table of private keys. Each identity can read only its own record in this
 *  table. */
export function identityPool(store: IdentityStore) {
  /** ids of the identities, by session token */
  const sessions = new Map<string, string>();

  const identityOf = (logins: Logins): string => {
    const [provider = '', token = ''] = Object.entries(logins)[0] ?? [];
    const person = provider.endsWith(ourPool)
      ? store.userOfToken(token)?.sub
      : OTHER_PROVIDERS.includes(provider) && `${provider} ${subjectOf(token)}`;
    if (!person) throw new ServiceError('NotAuthorizedException', 'Invalid login token.');
    return store.identityOf(person);
  };

  const identityOfSession = (session: string, id: string): string => {
    if (sessions.get(session) === id) return id;
    throw new ServiceError('AccessDeniedException', 'An identity sees its own record only.');
  };

  return {
    pool: {
      GetId: ({ Logins }: { Logins?: Logins }) => ({
        IdentityId: Logins ? identityOf(Logins) : newIdentity(),
      }),
      GetCredentialsForIdentity({ IdentityId, Logins }: { IdentityId: string; Logins?: Logins }) {
        if (Logins ? identityOf(Logins) !== IdentityId : store.hasOwner(IdentityId)) {
          throw new ServiceError('NotAuthorizedException', 'Access to this identity is forbidden.');
        }
        const SessionToken = randomUUID();
        sessions.set(SessionToken, IdentityId);
        const Expiration = Date.now() / 1000 + 3600;
        return { IdentityId, Credentials: { AccessKeyId: 'LOCAL', SecretKey: randomUUID(), SessionToken, Expiration } };
      },
    },
    keyTable: {
      GetItem: ({ Key }: Table & { Key: KeyItem }, session: string) => ({
        Item: store.keyTable.get(identityOfSession(session, Key.id.S)),
      }),
      PutItem({ Item, ConditionExpression }: Table & { Item: KeyItem; ConditionExpression?: string }, session: string) {
        const id = identityOfSession(session, Item.id.S);
        if (ConditionExpression === 'attribute_not_exists(id)' && store.keyTable.has(id)) {
          throw new ServiceError('com.amazonaws.dynamodb.v20120810#ConditionalCheckFailedException');
        }
        store.keyTable.set(id, Item);
        return {};
      },
    },
  };
}

/** Returns the person's id from a token. Google and Apple send a JWT that contains it. Facebook's token can't be read
 *  here, so the token itself serves as the id. */
function subjectOf(token: string): string {
  const [, claims] = token.split('.');
  return claims ? JSON.parse(Buffer.from(claims, 'base64url').toString()).sub : token;
}
