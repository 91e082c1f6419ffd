import type { UserPrivateData } from '../private-key/private-key-store';
import type { keyOperations } from './key-operations';
import { parse, send } from './send';

export type KeyPair = Pick<UserPrivateData, 'privateKey' | 'publicKey'>;

/** Client of our own server: creates new key pairs, and stores the user's public key and a backup of the private key. */
export class KeyServer {
  constructor(
    private readonly root: string,
    private readonly sessionToken: () => string | null,
  ) {}

  async newKeyPair(): Promise<KeyPair> {
    return parse(await this.ask('GET'));
  }

  async savePublicKey(publicKey: string): Promise<void> {
    await this.ask('PUT', { publicKey });
  }

  async backUp(provider: string, idtoken: unknown, userPrivateDataForStore: UserPrivateData): Promise<void> {
    const body = { provider, idtoken, userPrivateDataForStore };
    await send(this.request('store-privatekey-new/', 'POST', body));
  }

  private async ask(method: string, body: object | null = null): Promise<string> {
    const { response, text } = await send(this.request('user-securitykey/', method, body));
    if (response.ok) return text;
    const answer = `error ${response.statusText}, ${response.status} - ${text}`;
    throw new Error(`_sendVemoraSecurityKeyRequest data: [${JSON.stringify(body)}], response error: ${answer}`);
  }

  private request(path: `${(typeof keyOperations)[number]}/`, method: string, body: object | null): Request {
    const headers = new Headers({ 'Content-Type': 'application/json; charset=utf-8' });
    const session = this.sessionToken();
    if (session) headers.set('X-Vemora-Session', session);
    return new Request(`${this.root}/api/v1/${path}`, {
      method,
      headers,
      body: body && JSON.stringify(body),
      cache: 'no-store',
      // Redirects are refused, because session and keys may only go to our own server.
      redirect: 'error',
    });
  }
}
