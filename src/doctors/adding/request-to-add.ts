import { texts } from '../../localization';
import type { Services } from '../../shell/services';
import type { DoctorRecord } from '../model/doctor-record';
import { conversations } from '../neighbours';
import { addDoctorRequestView } from '../views';
import { AddDoctorRequestViewModel } from './add-doctor-request-view-model';

/** Asks a doctor to accept the account holder or a family member as a patient. */
export class RequestToAdd {
  constructor(private readonly services: Services) {}

  async start(doctor: DoctorRecord): Promise<void> {
    const { dialogs, profileService } = this.services;
    try {
      const { viewShown } = await conversations(this.services).checkConfirmVisitedDoctor(doctor);
      const steps = viewShown ? 1 : 0;
      await this.#whileHere(async (isHere) => {
        if (await profileService.hasFamilyMembers()) await this.#choosePerson(doctor, steps + 1, isHere);
        else await this.#ask(doctor, steps, isHere);
      });
    } catch (error) {
      void dialogs.showMessage(error);
    }
  }

  async #choosePerson(doctor: DoctorRecord, steps: number, isHere: () => boolean): Promise<void> {
    const { factory } = conversations(this.services);
    const choice = await factory.createSelectPatientViewModel();
    // The handler for "done" stays bound, because the user may come back from the next screen and choose another
    // person.
    choice.bind('done', ({ result }) => {
      const { childId } = result as { childId: string };
      const asking = this.#whileHere((isStillHere) => this.#askFor(childId, doctor, steps, isStillHere));
      asking.catch((error) => this.services.dialogs.showMessage(error));
    });
    if (isHere()) choice.load(factory.getNewMessageViews().selectPatient, { otherRecipient: doctor });
  }

  async #askFor(personId: string, doctor: DoctorRecord, steps: number, isHere: () => boolean): Promise<void> {
    const childId = personId === String(this.services.user.id) ? undefined : personId;
    // Copies `doctor`, because the user may go back and choose another person.
    await this.#ask({ ...doctor, childId, originalShare: { ...doctor.originalShare, childId } }, steps, isHere);
  }

  /** Opens the request's form. `steps` is the number of views that are open above the doctor's page. */
  async #ask(doctor: DoctorRecord, steps: number, isHere: () => boolean): Promise<void> {
    const { doctorService, profileService, viewService } = this.services;
    const known = await doctorService.findConnectedDoctor(doctor.doctorId!, doctor.childId);
    const request = new AddDoctorRequestViewModel(this.services, doctor);
    request.setPatientName((await profileService.profile()) ?? {});
    if (!isHere()) return;
    if (known) {
      void this.#finish(texts.requestAlreadySent, steps, viewService.getCurrentViewModel()!);
      return;
    }
    request.bind('requestSent', () => void this.#finish(texts.doctorStatus.waiting, steps + 1, request));
    request.bind('sentElsewhere', () => void this.#finish(texts.requestAlreadySent, steps + 1, request));
    viewService.navigateToView(addDoctorRequestView, request);
  }

  /** Shows a message, and then goes back to the doctor's page. */
  async #finish(text: string, steps: number, screen: object): Promise<void> {
    const { dialogs, viewService } = this.services;
    await dialogs.showMessage(text, undefined, { title: texts.requestToAddTitle });
    if (steps > 0) viewService.leave(screen, steps);
  }

  /** Runs `work`, and shows a loading indicator if it is slow. `isHere` returns whether the user is still on the same
   *  view. */
  #whileHere(work: (isHere: () => boolean) => Promise<void>): Promise<void> {
    const { navigation, viewService } = this.services;
    return navigation.guardSlowPromise(work(viewService.rememberView()));
  }
}
