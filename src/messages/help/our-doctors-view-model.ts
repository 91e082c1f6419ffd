/*
 * Holds a list of doctors with its heading, and passes the user's choices on as events, so the
 * code that binds them decides what opens. List and heading stay empty until `showDoctors` is
 * called.
 */
import type { DoctorRecord } from '../../doctors';
import { format, texts } from '../../localization';
import { ViewModel } from '../../toolkit';
import type { PlatformDoctors } from '../data/platform-doctors-service';

interface OurDoctorsEvents {
  openDoctor: { doctor: DoctorRecord };
  openFeedback: object;
}

/** List of the service's own doctors, who answer cases. */
export class OurDoctorsViewModel extends ViewModel<OurDoctorsEvents> {
  ourDoctors: DoctorRecord[] = [];
  ourDoctorsTitle = '';

  showDoctors({ count, doctors, specialties }: PlatformDoctors): void {
    this.ourDoctors = doctors;
    // The numbers appear from two specialties on: a `count` of 12 with three specialties puts 12
    // and 3 into the text.
    this.ourDoctorsTitle =
      specialties.length < 2 ? texts.ourDoctors : format(texts.ourDoctorsAndSpecialtyCount, count, specialties.length);
  }

  onOurDoctorSelected(doctor: DoctorRecord): void {
    this.trigger('openDoctor', { doctor });
  }

  openFeedback(): void {
    this.trigger('openFeedback', {});
  }
}
