import { texts } from '../../localization';
import type { Services } from '../../shell/services';
import type { DoctorRecord } from '../model/doctor-record';
import { conversations } from '../neighbours';
import { addDoctorRequestView } from '../views';
import { AddDoctorRequestViewModel } from './add-doctor-request-view-model';

type Needs = Pick<
  Services,
  | 'dialogs'
  | 'doctorService'
  | 'loadingTool'
  | 'moduleService'
  | 'navigation'
  | 'profileBindingService'
  | 'profileService'
  | 'user'
  | 'viewService'
>;

/** Asks a doctor to accept somebody of the family. Nothing is written into the doctor's record: the next try starts anew,
 *  perhaps for somebody else. */
export class RequestToAdd {
  constructor(private readonly services: Needs) {}

  async start(doctor: DoctorRecord): Promise<void> {
    const messages = conversations(this.services);
    await this.#guard(async () => {
      const confirmation = await messages.checkConfirmVisitedDoctor?.(doctor);
      const steps = confirmation?.viewShown ? 1 : 0;
      if (await this.services.profileService.hasFamilyMembers()) await this.#choosePerson(doctor, steps + 1);
      else await this.#ask(doctor, steps);
    });
  }

  async #choosePerson(doctor: DoctorRecord, steps: number): Promise<void> {
    const { factory } = conversations(this.services);
    const choice = await factory.createSelectPatientViewModel();
    // Whoever comes back from the next screen may choose again.
    choice.bind('done', ({ result }) => {
      const { childId } = result as { childId: string };
      void this.#guard(() => this.#askFor(childId, doctor, steps));
    });
    choice.load(factory.getNewMessageViews().selectPatient, { otherRecipient: doctor });
  }

  /** Whoever is chosen is the active person from now on, in whose name the request goes out. */
  async #askFor(personId: string, doctor: DoctorRecord, steps: number): Promise<void> {
    const { profileBindingService, user } = this.services;
    await profileBindingService.homeViewModel.selectFamilyMember(personId);
    const childId = personId === String(user.id) ? undefined : personId;
    await this.#ask({ ...doctor, childId, originalShare: { ...doctor.originalShare, childId } }, steps);
  }

  /** `steps`: the views opened above the doctor so far. */
  async #ask(doctor: DoctorRecord, steps: number): Promise<void> {
    const { doctorService, profileService, viewService } = this.services;
    if (await doctorService.findConnectedDoctor(doctor.doctorId!, doctor.childId)) {
      await this.#finish(texts.requestAlreadySent, steps);
      return;
    }
    const request = new AddDoctorRequestViewModel(this.services, doctor);
    request.bind('requestSent', () => void this.#finish(texts.doctorStatus.waiting, steps + 1));
    request.setPatientName((await profileService.profile()) ?? {});
    viewService.navigateToView(addDoctorRequestView, request);
  }

  /** Back to the doctor. */
  async #finish(text: string, steps: number): Promise<void> {
    const { dialogs, navigation } = this.services;
    await dialogs.showMessage(text);
    if (steps > 0) navigation.goBack(steps);
  }

  async #guard(work: () => Promise<void>): Promise<void> {
    try {
      await work();
    } catch (error) {
      void this.services.dialogs.showMessage(error);
    }
  }
}
