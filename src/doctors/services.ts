import type { Services } from '../shell/services';
import { DoctorService } from './doctor-service';
import { DoctorsBindingService } from './doctors-binding-service';
import StatusNotice from './parts/StatusNotice.vue';
import { ShareService } from './share-service';
import { VerifiedDoctorService } from './verified-doctor-service';

export function createDoctorServices(services: Services): void {
  services.shareService = new ShareService(services);
  services.doctorService = new DoctorService(services);
  // The code of payments may arrive after this one.
  void services.featureParts
    .ready('payments')
    .then(() => services.voucherService.bind('voucherClaimed', () => services.doctorService.invalidateDoctors()));
  services.verifiedDoctorService = new VerifiedDoctorService(services);
  services.doctorsBindingService = new DoctorsBindingService(services);
  services.popupService.register('#doctor-notification-popup', StatusNotice);
  const { doctorService, shareService, verifiedDoctorService } = services;
  services.publicNames.ofClient({ doctorService, shareService, verifiedDoctorService });
}
