import { texts } from '../../localization';
import type { ThreadRecord } from '../../messages';
import { openSection } from '../../shell/navigation/open-section';
import type { Services } from '../../shell/services';
import type { OrdavioPageViewModel, PageOptions } from '../page/ordavio-page-view-model';
import { appointmentsView, favoriteDoctorsView, openBookingView } from '../views';
import { PartnerSectionModule } from './partner-section-module';

declare module '../../shell/navigation/module-registry' {
  interface SectionModules {
    appointments: AppointmentsModule;
  }
}

/** The section "appointments": those that the patient has with the booking partner. */
export class AppointmentsModule extends PartnerSectionModule {
  protected readonly view = appointmentsView;
  protected readonly start = {
    name: texts.appointments,
    startUrl: '/patient',
    homeUrl: '/patient',
    persistentSection: 'appointments',
  } as const;

  #following?: Promise<void>;

  constructor(services: Services) {
    super(services);
    services.viewService.registerViews([appointmentsView]);
  }

  /** Whoever comes back, to the section or to the application, reads what stands by now. */
  refresh(): void {
    this.page?.readAgain();
  }

  protected override createPage(options: PageOptions): Promise<OrdavioPageViewModel> {
    // Without them the page is still read again at each return.
    this.#following ??= this.#followConversations().catch(() => {
      this.#following = undefined;
    });
    return super.createPage(options);
  }

  /** The practice, a payment and the patient's other devices change appointments, too. The conversations hear of it. */
  async #followConversations(): Promise<void> {
    const { featureParts, sectionService } = this.services;
    await featureParts.ready('messages');
    const appointmentsOf = (thread?: ThreadRecord | null) => JSON.stringify(thread?.originalShare.ordavioAppointments);
    this.services.messageController.messageService.bind('threadsChanged', ({ item, oldItem }) => {
      const isShown = sectionService.currentSection === this.start.persistentSection;
      if (isShown && appointmentsOf(item) !== appointmentsOf(oldItem)) this.refresh();
    });
  }

  /** The patient comes back from a payment page outside: to where they were booking, or to their appointments. */
  async returnFromPayment(): Promise<void> {
    const { navigation, viewService } = this.services;
    this.setPendingRefresh();
    const current = viewService.getCurrentViewId();
    if (current === openBookingView.viewId || current === favoriteDoctorsView.viewId) await navigation.goBackAndWait(1);
    else {
      await openSection(this.services, 'appointments', () => {
        // It may have been in front all the time.
        if (this.page?.needsRefresh) this.page.tryRefresh();
      });
    }
  }
}
