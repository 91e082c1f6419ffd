import { AwsClient } from 'aws4fetch';
import { AlreadyExistingDataError } from '../private-key/private-key-error';
import type { UserPrivateData } from '../private-key/private-key-store';
import { codeOf } from './identity-error';
import type { Credentials } from './identity-pool';
import { answerOf, operation } from './send';

type Item = Record<string, { S: string }>;

/** lifetime of new credentials in milliseconds */
const HOUR = 3_600_000;

/** Reads and writes the table in which users' private keys are stored. The table is in a hosted database, not on our
 *  own server. Each identity has one record, with text fields only. */
export class KeyTable {
  constructor(
    private readonly address: string,
    private readonly region: string,
    private readonly name: string,
  ) {}

  async read(identityId: string, credentials: Credentials): Promise<UserPrivateData | undefined> {
    const { Item } = await this.ask<{ Item?: Item }>('GetItem', { Key: { id: { S: identityId } } }, credentials);
    const fields = Item && Object.entries(Item).map(([name, { S }]) => [name, S]);
    return fields && Object.fromEntries(fields);
  }

  async write(record: UserPrivateData, credentials: Credentials, mayReplace: boolean): Promise<void> {
    const Item: Item = Object.fromEntries(Object.entries(record).map(([name, S]) => [name, { S }]));
    const ConditionExpression = mayReplace ? undefined : 'attribute_not_exists(id)';
    try {
      await this.ask('PutItem', { Item, ConditionExpression }, credentials);
    } catch (error) {
      throw codeOf(error) === 'ConditionalCheckFailedException' ? new AlreadyExistingDataError() : error;
    }
  }

  private async ask<Reply>(name: string, body: object, credentials: Credentials): Promise<Reply> {
    const signer = new AwsClient({
      accessKeyId: credentials.AccessKeyId,
      secretAccessKey: credentials.SecretKey,
      sessionToken: credentials.SessionToken,
      service: 'dynamodb',
      region: this.region,
    });
    const request = () => operation(`DynamoDB_20120810.${name}`, { TableName: this.name, ...body }, '1.0');
    try {
      return await answerOf(await signer.sign(this.address, request()));
    } catch (error) {
      if (codeOf(error) !== 'InvalidSignatureException') throw error;
      // If the device's clock is wrong, signs again with the time at which the server issued the credentials.
      const now = new Date(credentials.Expiration * 1000 - HOUR);
      const datetime = now.toISOString().replace(/[:-]|\.\d{3}/g, '');
      return answerOf(await signer.sign(this.address, { ...request(), aws: { datetime } }));
    }
  }
}
