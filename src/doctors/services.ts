import type { Services } from '../shell/services';
import { DoctorService } from './doctor-service';
import { DoctorsBindingService } from './doctors-binding-service';
import StatusNotice from './parts/StatusNotice.vue';
import { ShareService } from './share-service';

export function createDoctorServices(services: Services): void {
  services.shareService = new ShareService(services);
  services.doctorService = new DoctorService(services);
  services.shareService.bind('sharesRead', () => services.doctorService.invalidateDoctors());
  // Vouchers decide how a doctor is paid. So the list of doctors is outdated when the voucher changes.
  void services.featureParts
    .ready('payments')
    .then(() => services.voucherService.bind('voucherChanged', () => services.doctorService.invalidateDoctors()));
  // For a family, the list of doctors shows to which person each doctor belongs. So it is outdated when the family
  // changes.
  services.activeProfileService.bind('familyChanged', () => services.doctorService.invalidateDoctors());
  void services.featureParts.ready('profile').then(() => services.profileService.profile());
  services.doctorsBindingService = new DoctorsBindingService(services);
  services.popupService.register('#doctor-notification-popup', StatusNotice);
  const { doctorService, shareService } = services;
  services.publicNames.ofClient({ doctorService, shareService });
}
