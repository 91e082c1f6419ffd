import { config } from '../../config';
import { texts } from '../../localization';
import type { PatientProfile } from '../../profile';
import type { Services } from '../../shell/services';
import { stored } from '../../shell/storage/keys';
import { decoded } from './doctor-cookies';

/** Account on the booking platform. The application sends it back to the service unchanged. */
type PartnerAccount = NonNullable<PatientProfile['ordavio']>[number] & { isLinkedUser?: boolean };

const QUESTION_DELAY = 500;

/** Asks patients who also have an account on the booking platform whether they want to link it with their account in
 *  this application. */
export class PartnerAccounts {
  constructor(private readonly services: Services) {}

  /** Asks the patient whether to link their account here with their account on the booking platform, if they have one.
   *  `parameter` is the part of a doctor's link that contains that account. It is only given if the link was opened on
   *  a phone. */
  async offer(parameter?: string): Promise<void> {
    const { profileService, reports } = this.services;
    try {
      const profile = await profileService.profile();
      const account = await this.#findAccount(profile, parameter);
      if (profile && account) await this.#ask(profile, account);
    } catch (error) {
      reports.trackError(`Error preload doctor: ${error}`);
    }
  }

  async #findAccount(profile: PatientProfile | null, parameter?: string): Promise<PartnerAccount | undefined> {
    const { ordavioLinkDataWeb } = globalThis as { ordavioLinkDataWeb?: PartnerAccount };
    const known = ordavioLinkDataWeb ?? (stored.ordavioLinkData.take() as PartnerAccount | undefined);
    if (known) return known;
    if (!parameter) return;
    const account = readAccount(parameter);
    const isMainSite = account?.site === config.clientConfig.ordavioMainSite;
    if (account && (isMainSite || isLinked(profile, account))) return;
    const { loadingTool, requests } = this.services;
    loadingTool.showLoading();
    try {
      const answer = await requests.postJSON<PartnerAccount>('checkOrdavioApp', account ?? parameter);
      return answer.isLinkedUser ? undefined : answer;
    } catch {
      return;
    } finally {
      loadingTool.hideLoading();
    }
  }

  async #ask(profile: PatientProfile, account: PartnerAccount): Promise<void> {
    const { dialogs, requests, user } = this.services;
    // Tells the service that the patient needn't be asked again whether to link the accounts. If this request fails,
    // the patient may be asked once more when they next open a doctor's link, which does no harm.
    const dismiss = () => requests.postJSON('dismissOrdavio', {}).catch(() => {});
    if (isLinked(profile, account)) {
      await dismiss();
      return;
    }
    const privateKey = user.getUserPrivateKey();
    if (!privateKey) return;
    // Lets patients see first which screen their link has opened, because the question will cover that screen.
    await new Promise((resolve) => setTimeout(resolve, QUESTION_DELAY));
    if (await dialogs.showConfirm(texts.askForLinking)) await this.#link(profile, account, privateKey);
    else await dismiss();
  }

  async #link(profile: PatientProfile, account: PartnerAccount, privateKey: string): Promise<void> {
    const { dialogs, loadingTool, profileService, requests, serviceClock } = this.services;
    loadingTool.showLoading();
    try {
      await requests.postJSON('linkOrdavio', { privateKey, ordavio: account });
      profileService.updateProfileObject({
        ...profile,
        dateUpdated: serviceClock.now().toISOString(),
        ordavio: [...(profile.ordavio ?? []), account],
      });
      void dialogs.showMessage(texts.accountsHaveBeenLinked, undefined, { title: texts.accountData });
    } catch {
      void dialogs.showMessage(texts.errorWhileLinking);
    } finally {
      loadingTool.hideLoading();
    }
  }
}

const isLinked = (profile: PatientProfile | null, { site }: PartnerAccount): boolean =>
  Boolean(profile?.ordavio?.some((linked) => linked.site === site));

/** Decodes the account in a doctor's link. */
function readAccount(parameter: string): PartnerAccount | undefined {
  try {
    const bytes = Uint8Array.from(atob(decoded(parameter)), (character) => character.charCodeAt(0));
    const account = JSON.parse(new TextDecoder().decode(bytes));
    return typeof account === 'object' && account?.site ? account : undefined;
  } catch {
    return;
  }
}
