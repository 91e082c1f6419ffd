import { config } from '../../config';
import { format, texts } from '../../localization';
import { type PaidService, type PaymentDescription, PaymentPurpose } from '../../payments';
import { WhiteLabelEventEmitter } from '../../shell/hooks/white-label-events';
import type { Services } from '../../shell/services';
import { BACK, plainCopy, type SheetAction, ViewModel } from '../../toolkit';
import type { DoctorRecord } from '../model/doctor-record';
import { goOnInMessages } from '../neighbours';
import type { ProtocolCatalogEntry } from '../protocols/model/installed-protocol';
import { DoctorRatingsViewModel } from '../ratings/doctor-ratings-view-model';
import { type ShareChange, ShareComponent, type SharingChoices } from '../sharing/share-component';
import { DoctorSubscriptionViewModel } from '../subscription/doctor-subscription-view-model';
import { consultationPriceView, doctorSubscriptionView, onlyVisitedHelpView, ratingsView } from '../views';
import { type DoctorDetails, type DoctorViewMode, detailsOf } from './doctor-details';
import { type DoctorPageNames, namesForScripts } from './names-for-scripts';

interface OfDoctor {
  doctor: DoctorRecord;
}

export interface DoctorDetailsEvents {
  /** `service`: the paid service that the patient has chosen */
  askQuestion: OfDoctor & { service?: PaidService & PaymentDescription };
  requestToAddEvent: OfDoctor;
  subscribeDoctorEvent: OfDoctor;
  deleteDoctor: OfDoctor;
  shareChange: ShareChange;
  view_closed: object;
}

type Needs = Pick<
  Services,
  | 'app'
  | 'dialogs'
  | 'featureParts'
  | 'links'
  | 'moduleService'
  | 'navigation'
  | 'priceService'
  | 'protocolService'
  | 'reports'
  | 'requests'
  | 'sectionService'
  | 'shareService'
  | 'user'
  | 'viewService'
>;

export interface DoctorDetailsViewModel extends DoctorDetails, DoctorPageNames, SharingChoices {}

/** View model of a doctor's page. Triggers an event when the patient presses a button, and `DoctorsBindingService`
 *  handles these events. */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: all details are written when a doctor is shown
export class DoctorDetailsViewModel extends ViewModel<DoctorDetailsEvents> {
  doctor: DoctorRecord;
  shareId?: string;
  /** care protocols in which the doctor takes part */
  protocols: ProtocolCatalogEntry[] = [];
  readonly doctorActions: SheetAction[] = [{ id: 'Delete', text: texts.delete, cssClass: 'alert-text' }];
  readonly paidServices: PaidService[];
  readonly shareComponent: ShareComponent;
  /** False in the desktop version if this is the first view in its window, because there is no earlier view to go back
   *  to. */
  readonly backButtonVisible: boolean;

  constructor(
    private readonly services: Needs,
    doctor: DoctorRecord,
    public viewMode?: DoctorViewMode,
  ) {
    super();
    this.paidServices = services.user.customData.paidServices ?? [];
    this.backButtonVisible = !config.isDesktopApp || services.app.history.position > 0;
    this.shareComponent = new ShareComponent(services, this);
    this.doctor = doctor;
    Object.assign(this, namesForScripts(this, services));
    this.updateDoctorView(doctor);
  }

  get hasProtocols(): boolean {
    return this.protocols.length > 0;
  }

  /** Shows new data of the doctor. */
  updateDoctorView(doctor: DoctorRecord): void {
    this.doctor = doctor;
    this.shareId = doctor.shareId;
    Object.assign(this, detailsOf(this.services, doctor, this.viewMode));
    this.shareComponent.refresh(doctor.originalShare);
    void this.#showProtocols(doctor);
    WhiteLabelEventEmitter.Get().trigger('profile.afterUpdateDoctorView', { viewModel: this });
  }

  onAsk(service?: PaidService): void {
    const { navigation, reports, sectionService } = this.services;
    const doctor = plainCopy(this.doctor);
    // If the patient has opened this page from the conversation with this doctor, going back is enough to ask a
    // question. But if there are paid services, the patient has chosen one and must pay for it first. The code below
    // then continues instead.
    if (this.viewMode === 'previewMode' && sectionService.currentSection === 'messages' && !this.hasPaidServices) {
      navigation.goBack(1);
      return;
    }
    if (this.viewMode === 'foundVerifiedDoctorMode') reports.trackEvent('foundDoctor', 'ask', doctor.name);
    this.trigger('askQuestion', service ? { doctor, service: paymentOf(plainCopy(service)) } : { doctor });
  }

  onRequestToAdd(): void {
    this.trigger('requestToAddEvent', { doctor: plainCopy(this.doctor) });
  }

  onSubscribe(): void {
    this.trigger('subscribeDoctorEvent', { doctor: plainCopy(this.doctor) });
  }

  onDoctorAction({ id }: SheetAction): void {
    if (id === 'Delete') this.trigger('deleteDoctor', { doctor: plainCopy(this.doctor) });
  }

  openBookingSite(): void {
    const { moduleService, reports } = this.services;
    moduleService.getModuleByName('calendars')?.openBookingUrl(this.bookingSite!);
    reports.trackEvent('DoctorEvent', 'MakeAppointment', this.doctor.name);
  }

  openWebsite(): void {
    this.services.links.openWrittenLink(this.website!);
  }

  onDoctorDetailsClick(): void {
    this.services.viewService.navigateToView(consultationPriceView, { doctorPrice: this.doctorPrice });
  }

  openRatings(): void {
    const viewModel = new DoctorRatingsViewModel(this.services, plainCopy(this.doctor));
    this.services.viewService.navigateToView(ratingsView, viewModel);
    void viewModel.load();
  }

  onDoctorSubscriptionClick(): void {
    const viewModel = new DoctorSubscriptionViewModel(this.services, plainCopy(this.doctor));
    viewModel.bind('newSubscription', () => this.onSubscribe());
    this.services.viewService.navigateToView(doctorSubscriptionView, viewModel);
  }

  onDoctorFollowupPeriodClick(): void {
    goOnInMessages(this.services, async (messages) => {
      await this.services.featureParts.ready('messages');
      await messages.messageController.showDoctorFollowupPeriodHelp(plainCopy(this.doctor));
    });
  }

  onOnlyVisitedPatientsClick(): void {
    const { navigation, viewService } = this.services;
    viewService.navigateToView(onlyVisitedHelpView, { close: () => navigation.navigate(BACK) });
  }

  getPriceCurrencyText({ price, currency }: PaidService): string {
    return this.services.priceService.formatPrice(price, currency);
  }

  getResponseTimeText({ responseTime }: PaidService): string {
    return responseTime ? format(texts.responseTimeComponentText, String(responseTime)) : '';
  }

  /** Shows the description of a care protocol, from which the patient can install it. */
  openProtocol(protocol: ProtocolCatalogEntry): void {
    this.services.protocolService.showProtocol(plainCopy(protocol));
  }

  onNavigateBack(): void {
    this.trigger('view_closed', {});
  }

  /** Reads and shows the care protocols that the doctor offers. Until they are read, `protocols` keeps its last
   *  value. */
  async #showProtocols({ doctorId, protocols: keys = [] }: DoctorRecord): Promise<void> {
    let protocols: ProtocolCatalogEntry[] = [];
    if (keys.length)
      try {
        await this.services.featureParts.ready('protocols');
        protocols = await this.services.protocolService.getProtocolsFor(keys);
      } catch {
        // Offline, the scripts for care protocols may fail to load. The doctor is then shown without care protocols.
      }
    if (this.doctor.doctorId === doctorId) this.protocols = protocols;
  }
}

/** Returns the payment data of a paid service, which is a consultation paid in full before it begins. */
const paymentOf = (service: PaidService): PaidService & PaymentDescription => ({
  ...service,
  isPaidService: true,
  purpose: PaymentPurpose.FullPrepayment,
  paymentOtherOrderData: {
    isPaidService: true,
    paidServiceName: service.name,
    paidServiceId: service._id,
    responseTime: service.responseTime,
    paidServiceCustomData: service.customData,
  },
});
