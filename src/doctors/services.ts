import type { Services } from '../shell/services';
import { DoctorService } from './doctor-service';
import { DoctorsBindingService } from './doctors-binding-service';
import StatusNotice from './parts/StatusNotice.vue';
import { ShareService } from './share-service';

export function createDoctorServices(services: Services): void {
  services.shareService = new ShareService(services);
  services.doctorService = new DoctorService(services);
  services.shareService.bind('sharesRead', () => services.doctorService.invalidateDoctors());
  // The code of payments may arrive after this one.
  void services.featureParts
    .ready('payments')
    .then(() => services.voucherService.bind('voucherChanged', () => services.doctorService.invalidateDoctors()));
  // With a family each doctor and each conversation names its person.
  services.activeProfileService.bind('familyChanged', () => services.doctorService.invalidateDoctors());
  void services.featureParts.ready('profile').then(() => services.profileService.profile());
  services.doctorsBindingService = new DoctorsBindingService(services);
  services.popupService.register('#doctor-notification-popup', StatusNotice);
  const { doctorService, shareService } = services;
  services.publicNames.ofClient({ doctorService, shareService });
}
