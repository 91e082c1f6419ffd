import type { DoctorRecord } from '../../doctors';
import type { Services } from '../../shell/services';
import { ViewModel } from '../../toolkit';

/** Data of the chosen doctor for other features. */
export interface ChosenDoctor {
  name: string;
  specialty?: string;
  avatarId?: string;
  userId: string;
}

/** View model of the list in which the patient chooses one of their own doctors. Only doctors who have accepted the
 *  patient are in it. */
export class ChooseDoctorViewModel extends ViewModel {
  doctors: DoctorRecord[] = [];
  isLoaded = false;
  #isChosen = false;

  constructor(
    private readonly services: Pick<Services, 'doctorService'>,
    private readonly onChosen: (doctor: ChosenDoctor) => void,
  ) {
    super();
  }

  async load(): Promise<void> {
    const doctors = await this.services.doctorService.getKnownDoctors();
    this.doctors = doctors.filter(({ doctorId, isAccepted }) => doctorId && isAccepted);
    this.isLoaded = true;
  }

  choose({ displayName, doctorId, profilePic, specialtyText }: DoctorRecord): void {
    if (this.#isChosen) return;
    this.#isChosen = true;
    this.onChosen({ name: displayName, specialty: specialtyText, avatarId: profilePic, userId: doctorId! });
  }
}
