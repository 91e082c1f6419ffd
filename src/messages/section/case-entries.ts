/*
 * Opens the screens that lead to a question or explain one, and leaves the start of the message
 * itself to `messageController`. The help and chooser screens are opened first and filled
 * afterwards, and their events lead on to the next step. Every method that starts a question first
 * lets the messages module navigate elsewhere, and does nothing more if that happens.
 */
import { config } from '../../config';
import type { DoctorRecord } from '../../doctors';
import type { ImageRecord } from '../../documents';
import { texts } from '../../localization';
import { RequestError } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import { ChooseDoctorViewModel, type ChosenDoctor } from '../choose-doctor/choose-doctor-view-model';
import { chooseDoctorView } from '../choose-doctor/view';
import { MessagesHelpViewModel } from '../help/messages-help-view-model';
import { OurDoctorsViewModel } from '../help/our-doctors-view-model';
import { SendCaseHelpViewModel } from '../help/send-case-help-view-model';
import { messagesHelpView, ourDoctorsView, sendCaseHelpView } from '../help/views';
import type { NewMessageContext } from '../new-message/new-message-context';

/** Functions that other parts of the application call to start a question to a doctor, or to open the screens that
 *  explain conversations and cases. */
export class CaseEntries {
  constructor(private readonly services: Services) {}

  openMessagesHelp(): void {
    this.services.viewService.navigateToView(messagesHelpView, new MessagesHelpViewModel(this.services));
  }

  selectDoctor(callback: (doctor: ChosenDoctor) => void): void {
    const { viewService } = this.services;
    const chooser = new ChooseDoctorViewModel(this.services, callback);
    viewService.navigateToView(chooseDoctorView, chooser);
    // The chooser is already open here, so `showLoading` covers its list until the promise from
    // `load` settles.
    viewService.showLoading(chooseDoctorView, chooser.load(), 'list');
  }

  startSendCase(): void {
    const { messageController, viewService } = this.services;
    const help = new SendCaseHelpViewModel();
    help.bind('openOurDoctor', ({ doctor }) => this.#showOurDoctor(doctor));
    help.bind('openOurDoctors', () => this.#openOurDoctors());
    help.bind('continueSendCase', () => void this.askVemoraDoctor());
    viewService.navigateToView(sendCaseHelpView, help);
    const read = async () => {
      const { doctors } = await messageController.platformDoctors.getDoctors();
      // An empty list counts as a failed load. The error rejects the promise that `showLoading`
      // receives, and `loadOurDoctors` isn't called.
      if (!doctors.length) throw new RequestError(texts.timeoutMessage, 0);
      help.loadOurDoctors(doctors);
    };
    viewService.showLoading(sendCaseHelpView, read(), 'list');
  }

  async askVemoraDoctor(): Promise<void> {
    const { doctorService, messageController } = this.services;
    // The recipient is fixed here, but `navigateToNewMessage` still finds out whether the patient
    // has family members, which `ask` doesn't do.
    if (!this.#isLedAway()) await messageController.navigateToNewMessage(doctorService.getVemoraDoctor());
  }

  /** Starts a new question. The patient chooses the recipient, unless `context` already contains one. */
  async ask(context: NewMessageContext = {}): Promise<void> {
    if (!this.#isLedAway()) await this.services.messageController.startNewMessage(context);
  }

  /** Starts a new question, and first asks which family member it is about. */
  async askForAnybody(): Promise<void> {
    if (!this.#isLedAway()) await this.services.messageController.navigateToNewMessage();
  }

  askForImage(image: ImageRecord): Promise<void> {
    // The context has no recipient, so the patient still chooses one after picking the image.
    return this.ask({ images: [image], hasNewMessageImages: true });
  }

  /**
   * This check can itself open another screen, so call it once per request and stop if it returns
   * true. Without a messages module the result is false, and the question goes ahead.
   */
  #isLedAway(): boolean {
    return Boolean(this.services.moduleService.getModuleByName('messages')?.tryNavigateIfNoCase());
  }

  #openOurDoctors(): void {
    const { links, messageController, viewService } = this.services;
    const list = new OurDoctorsViewModel();
    list.bind('openDoctor', ({ doctor }) => this.#showOurDoctor(doctor));
    list.bind('openFeedback', () => links.openLink(config.clientConfig.ourDoctorsLink()));
    viewService.navigateToView(ourDoctorsView, list);
    // Unlike in `startSendCase`, an empty result isn't turned into an error here but goes to the
    // list as it is.
    const reading = messageController.platformDoctors.getDoctors().then((data) => list.showDoctors(data));
    viewService.showLoading(ourDoctorsView, reading, 'list');
  }

  #showOurDoctor(doctor: DoctorRecord): void {
    this.services.doctorsBindingService.showOurDoctor(doctor);
  }
}
