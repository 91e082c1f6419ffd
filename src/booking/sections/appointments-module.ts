import { texts } from '../../localization';
import { openSection } from '../../shell/navigation/open-section';
import type { Services } from '../../shell/services';
import { appointmentsView, favoriteDoctorsView, openBookingView } from '../views';
import { PartnerSectionModule } from './partner-section-module';

declare module '../../shell/navigation/module-registry' {
  interface SectionModules {
    appointments: AppointmentsModule;
  }
}

/** Module of the section "appointments", which shows the patient's appointments on the booking partner's site. */
export class AppointmentsModule extends PartnerSectionModule {
  protected readonly view = appointmentsView;
  protected readonly start = {
    name: texts.appointments,
    startUrl: '/patient',
    homeUrl: '/patient',
    persistentSection: 'appointments',
  } as const;

  constructor(services: Services) {
    super(services);
    services.viewService.registerViews([appointmentsView]);
  }

  /** Called when the patient comes back to the section or the application. */
  refresh(): void {
    this.page?.readAgain();
  }

  /** Called when the patient comes back from a payment page. Leads to the view where the booking began, or to the
   *  appointments. */
  async returnFromPayment(): Promise<void> {
    const { navigation, viewService } = this.services;
    this.setPendingRefresh();
    const current = viewService.getCurrentViewId();
    if (current === openBookingView.viewId || current === favoriteDoctorsView.viewId) await navigation.goBackAndWait(1);
    else {
      await openSection(this.services, 'appointments', () => {
        // Opening a section that is already open doesn't reload its page, so the page is reloaded here.
        if (this.page?.needsRefresh) this.page.tryRefresh();
      });
    }
  }
}
