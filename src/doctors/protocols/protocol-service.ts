import { texts } from '../../localization';
import { offlineError } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import type { DoctorRecord } from '../model/doctor-record';
import { BaseProtocolService, type ProtocolNeeds } from './base-protocol-service';
import { type ProtocolInfo, ProtocolInfoViewModel } from './catalogue/protocol-info-view-model';
import { ProtocolProvidersViewModel } from './catalogue/protocol-providers-view-model';
import { SelectProtocolViewModel } from './catalogue/select-protocol-view-model';
import { TermsQuestion, TermsWindow } from './catalogue/terms-question';
import type { ProtocolLocals } from './engine/component-code';
import { ShowProtocolViewModel } from './engine/show-protocol-view-model';
import type { InstalledProtocol, ProtocolCatalogEntry } from './model/installed-protocol';
import { protocolInfoView, protocolProviderView, selectProtocolView } from './views';

declare module '../../shell/services' {
  interface Services {
    protocolService: ProtocolService;
  }
}

const catalogue = [selectProtocolView, protocolInfoView, protocolProviderView].map(({ elementId }) => elementId);

type Needs = ProtocolNeeds & Pick<Services, 'doctorService' | 'links' | 'verifiedDoctorService' | 'windowService'>;

/** Service for finding, installing and opening care protocols, and for the doctors and clinics that take part in
 *  them. */
export class ProtocolService extends BaseProtocolService {
  #terms?: TermsWindow;

  constructor(protected override readonly services: Needs) {
    super(services);
  }

  override createShowProtocolViewModel(protocol: InstalledProtocol, locals: ProtocolLocals): ShowProtocolViewModel {
    return new ShowProtocolViewModel(this, this.services, protocol, locals);
  }

  /** Resolves with whether the patient agrees to the terms, or with true if there are none. */
  async showTermsAndConditions(entry: ProtocolCatalogEntry): Promise<boolean> {
    if (!entry.termsLink) return true;
    this.#terms ??= await this.#drawTerms();
    const window = this.#terms;
    return new Promise((answer) => window.open(this.createPrivacyViewModel(entry, window, answer)));
  }

  /** Makes the question about the terms. Scripts of clinics can replace this function. */
  createPrivacyViewModel(
    entry: ProtocolCatalogEntry,
    window: Pick<TermsWindow, 'close'>,
    answer: (isAgreed: boolean) => void,
  ): TermsQuestion {
    return new TermsQuestion(this.services, entry, window, answer);
  }

  /** Opens the catalogue of all care protocols. */
  addProtocol(): void {
    this.services.viewService.navigateToView(selectProtocolView, async () => {
      const [all, installed] = await Promise.all([this.getAllProtocols(), this.getInstalledProtocols()]);
      if (!all.length && this.services.cacheService.isUnread('allProtocols')) throw offlineError();
      return new SelectProtocolViewModel(this.services, this, all, installed);
    });
  }

  showProtocol({ _id }: ProtocolCatalogEntry): void {
    this.services.viewService.navigateToView(protocolInfoView, async () => {
      const [info, installed] = await Promise.all([
        this.services.requests.getJSON<ProtocolInfo>(`protocolInfo/${_id}`),
        this.getInstalledProtocols(),
      ]);
      return new ProtocolInfoViewModel(this.services, this, info, installed);
    });
  }

  /** Installs a protocol. If the protocol needs a doctor or clinic (`hasProviders`), the patient chooses one first. */
  async selectProtocolProvider(protocol: ProtocolCatalogEntry): Promise<void> {
    const { cacheService, dialogs, navigation, viewService } = this.services;
    const reading = this.getInstalledProtocols();
    await navigation.guardSlowPromise(reading);
    const installed = await reading;
    if (installed.some(({ protocolKey }) => protocolKey === protocol.key)) {
      // The protocol was installed on another device, but the screens still offer it, so they are updated.
      this.refreshProfileProtocols(installed);
      void dialogs.showMessage(texts.protocolIsAlreadyInstalledError);
      return;
    }
    // If the list could not be read, the protocol may be installed already. So nothing is installed.
    const problem = cacheService.problemOf('installedProtocols');
    if (problem) return void dialogs.showMessage(problem);
    if (!protocol.hasProviders) return this.installProtocol(protocol);
    viewService.navigateToView(protocolProviderView, async () => {
      const providers = await this.#findProviders({ protocol: protocol.key });
      return new ProtocolProvidersViewModel(this, protocol, providers);
    });
  }

  /** Installs a protocol, and then goes back to the screen from which the patient has opened the catalogue. */
  installProtocol({ key, steps }: ProtocolCatalogEntry, provider?: DoctorRecord): Promise<void> {
    const screens = steps === undefined ? this.#openScreens : (provider ? 3 : 2) - steps;
    const chosen = provider ? { doctorId: provider.doctorId, isHospital: Boolean(provider.isHospital) } : {};
    return this.leaveAfter(screens, () => this.install(key, chosen));
  }

  /** Resolves with the doctors with whom the patient can use an installed protocol. If the patient chose a clinic when
   *  installing it (`isHospital`), these are only the clinic's own doctors. Otherwise, they are the doctors and clinics
   *  in the patient's country that offer the protocol. */
  async loadProviders({ doctorId, isHospital, protocolKey }: InstalledProtocol): Promise<DoctorRecord[]> {
    const { doctorService } = this.services;
    if (isHospital)
      return doctorService.getHospitalDoctors({ doctorId: doctorId!, protocol: protocolKey, hideErrorMessage: true });
    return this.#findProviders({ protocol: protocolKey, protocolDoctor: doctorId });
  }

  /** Returns how many screens of the catalogue are open, one above the other, on top of the screen from which the
   *  catalogue was opened. `getOpenViews` begins with the uppermost screen, so this number is the index of the first
   *  screen that isn't part of the catalogue. */
  get #openScreens(): number {
    return this.services.sectionService.getOpenViews().findIndex((view) => !catalogue.includes(view));
  }

  async #drawTerms(): Promise<TermsWindow> {
    const { default: TermsDialog } = await import('./catalogue/TermsDialog.vue');
    const window = new TermsWindow();
    this.services.windowService.addOwn(TermsDialog, window);
    return window;
  }

  async #findProviders(query: { protocol: string; protocolDoctor?: string }): Promise<DoctorRecord[]> {
    const { doctorService, verifiedDoctorService } = this.services;
    const location = verifiedDoctorService.getCurrentCountry();
    const { error, result } = await verifiedDoctorService.search({ location, ...query });
    if (!result) throw error;
    return result.items.map(({ doctorData }) => doctorService.createDoctorShare(doctorData));
  }
}
