import { answerOf, operation } from './send';

export interface Credentials {
  AccessKeyId: string;
  SecretKey: string;
  SessionToken: string;
  /** seconds */
  Expiration: number;
}

/** Token of a sign-in by provider; absent for a device without an account. */
export type Logins = Record<string, string>;

/** Turns a sign-in into an identity, and an identity into short-lived keys for the key table. */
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
