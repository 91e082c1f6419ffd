import { answerOf, operation } from './send';

export interface Credentials {
  AccessKeyId: string;
  SecretKey: string;
  SessionToken: string;
  /** seconds since 1970 */
  Expiration: number;
}

/** Tokens of the signed-in user. The key is the name of the sign-in provider. Anonymous users have no tokens. */
export type Logins = Record<string, string>;

/** Client of the hosted identity pool. The pool issues short-lived credentials, with which the application may read and
 *  write the table of private keys (`KeyTable`). */
export class IdentityPool {
  constructor(
    private readonly address: string,
    private readonly id: string,
  ) {}

  async identity(Logins?: Logins): Promise<string> {
    const { IdentityId } = await this.ask<{ IdentityId: string }>('GetId', { IdentityPoolId: this.id, Logins });
    return IdentityId;
  }

  async credentials(IdentityId: string, Logins?: Logins): Promise<Credentials> {
    const reply = await this.ask<{ Credentials: Credentials }>('GetCredentialsForIdentity', { IdentityId, Logins });
    return reply.Credentials;
  }

  private ask<Reply>(name: string, body: object): Promise<Reply> {
    return answerOf(new Request(this.address, operation(`AWSCognitoIdentityService.${name}`, body)));
  }
}
