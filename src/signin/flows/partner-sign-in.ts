import type { OperationName } from '../../shell/requests/operations';
import { stored } from '../../shell/storage/keys';
import { readExchange } from '../server/sign-in-server';
import type { SignInServices } from '../services';
import type { NewIdentity, SignInData } from '../user-data';

const JSON_TYPE = 'application/json; charset=utf-8';

type Needs = Pick<SignInServices, 'app' | 'handOver' | 'privateKeys' | 'reports' | 'server'>;

/** Signs in users who come from a partner's site by a link. The token in the link works only once. */
export class PartnerSignIn {
  constructor(private readonly services: Needs) {}

  /** Resolves with the user data, or with undefined if the request fails. In that case, the user stays on the present
   *  view. */
  async getSAMLUserData(request: { auth_token: string }): Promise<SignInData | NewIdentity | undefined> {
    const reply = await this.#exchange<SignInData | NewIdentity>('loginSAMLUser', request);
    if (!reply) return undefined;
    stored.refreshData.write(true);
    const { data, session } = reply;
    if (data.newRegistrationAccount) return data;
    const { securityKey, deliveredPrivateKey, ...userData } = data;
    if (securityKey) await this.services.privateKeys.write(securityKey);
    if (deliveredPrivateKey) userData.loginInfo = { ...userData.loginInfo, deliveredPrivateKey };
    this.services.handOver.storeLoginVemoData(userData, data.ordavioProviderInfo?.provider ?? 'nobrix', session);
    return userData;
  }

  /** Signs in with the value from a partner's link, and opens the home page. If the partner's account isn't linked to
   *  an account of this service yet, nobody is signed in. The function then resolves with the data for linking the two
   *  accounts. */
  async tryLoginWithOrdavio(value: string): Promise<{ ordavioLinkData: object } | undefined> {
    const { handOver, privateKeys } = this.services;
    const reply = await this.#exchange<SignInData>('loginOrdavioApp', { ordavio: value });
    if (!reply) return undefined;
    const { securityKey, ...data } = reply.data;
    // The partner's account isn't linked to an account of this service yet.
    if (!securityKey) return { ordavioLinkData: data };
    await privateKeys.write(securityKey);
    handOver.storeSession(data, reply.session);
    const { provider = 'ordavio', userEmail = '' } = data.ordavioProviderInfo ?? {};
    stored.vemoIsSocialUser.write(true);
    stored.provider.write(provider);
    stored.userEmail.write(userEmail);
    stored.refreshData.write(true);
    await handOver.redirectToHome();
    return undefined;
  }

  async #exchange<Reply extends { sessionCookie?: string }>(name: OperationName, body: object) {
    const { app, reports, server } = this.services;
    app.showLoading();
    try {
      const init = { method: 'POST', headers: { 'Content-Type': JSON_TYPE }, body: JSON.stringify(body) };
      return readExchange<Reply>(await server.exchange(`/api/v1/${name}`, init), name);
    } catch (error) {
      reports.trackError(error);
      return undefined;
    } finally {
      app.hideLoading();
    }
  }
}
