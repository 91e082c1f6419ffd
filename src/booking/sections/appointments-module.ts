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

/** The section "appointments": those that the patient has with the booking partner. */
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

  /** Whoever comes back, to the section or to the application, reads what stands by now. */
  refresh(): void {
    this.page?.readAgain();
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
