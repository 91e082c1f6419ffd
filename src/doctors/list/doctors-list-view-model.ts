import { unreadText } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import { ViewModel } from '../../toolkit';
import { AddDoctorViewModel } from '../adding/add-doctor-view-model';
import type { DoctorRecord } from '../model/doctor-record';
import { addDoctorView } from '../views';

/** View model of the list with all doctors of the family, including those who haven't answered a request yet. */
export class DoctorsListViewModel extends ViewModel {
  doctors: DoctorRecord[] = [];
  isLoaded = false;
  /** error message if the doctors could not be read */
  problem = '';

  constructor(private readonly services: Services) {
    super();
    this.track(() => services.doctorService.bind('sourceDoctorsChanged', () => void this.load()));
    this.track(() =>
      services.appState.bind('running', () => {
        // The doctors may have changed while the application was in the background.
        services.doctorService.invalidateDoctors();
        void this.load();
      }),
    );
  }

  async load(): Promise<void> {
    this.problem = '';
    try {
      this.doctors = await this.services.doctorService.getKnownDoctors();
      this.isLoaded = true;
    } catch (error) {
      this.problem = unreadText(error);
    }
  }

  open(doctor: DoctorRecord): void {
    this.services.doctorsBindingService.openDoctor(doctor);
  }

  add(): void {
    this.services.viewService.navigateToView(addDoctorView, new AddDoctorViewModel(this.services));
  }
}
