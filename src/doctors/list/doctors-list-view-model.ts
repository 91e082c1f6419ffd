import { unreadText } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import { ViewModel } from '../../toolkit';
import { AddDoctorViewModel } from '../adding/add-doctor-view-model';
import type { DoctorRecord } from '../model/doctor-record';
import { addDoctorView } from '../views';

/** The doctors of the whole family, also those who haven't answered yet. */
export class DoctorsListViewModel extends ViewModel {
  doctors: DoctorRecord[] = [];
  isLoaded = false;
  /** why they couldn't be read */
  problem = '';

  constructor(private readonly services: Services) {
    super();
    this.track(() => services.doctorService.bind('sourceDoctorsChanged', () => void this.load()));
    this.track(() =>
      services.appState.bind('running', () => {
        // While a read is on its way, the list before it still counts for everybody else.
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
