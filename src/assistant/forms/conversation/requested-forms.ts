import { texts } from '../../../localization';
import type { PatientThreadViewModel, PreparedMessage, ThreadMessage } from '../../../messages';
import { KeyedQueue } from '../../../shell/requests/keyed-queue';
import type { Services } from '../../../shell/services';
import type { CompletedMedicalForm } from '../../model/completed-form';
import type { MedicalFormDefinition } from '../../model/medical-form';
import type { MedicalFormContext } from '../form-context';
import { MedicalFormSavingService } from '../medical-form-saving-service';
import { MedicalFormWizard } from '../medical-form-wizard';
import { MedicalFormResultService } from '../result/medical-form-result-service';
import { answeredRequests, markAnswered } from './answered-requests';
import { completedForm } from './completed-form';

/** Queue in which answers are sent. It is outside the class, because a conversation that is opened again gets a new
 *  `RequestedForms`, which must wait for answers that the earlier one is still sending. */
const answers = new KeyedQueue();

/** Leads the patient through the forms that doctors ask for in one conversation, and sends the answers back. */
export class RequestedForms {
  #isStarting = false;

  constructor(
    private readonly thread: PatientThreadViewModel,
    private readonly services: Services,
  ) {}

  async start(request: ThreadMessage): Promise<void> {
    const progress = new MedicalFormSavingService(this.services, request._id);
    if (this.#hasArrived(progress)) {
      await this.#settle(request, progress);
      return;
    }
    if (this.#isStarting) return;
    this.#isStarting = true;
    // While `sends` is above 0, the conversation shows that something is being sent.
    this.thread.sends++;
    // The patient's answers to this form may still be on their way to the service. The form would then begin again as
    // if it hadn't been answered. So an empty task is put in the queue of these answers, and it ends when they have
    // been sent.
    await answers.do([request._id], async () => {});
    this.thread.sends--;
    if (this.thread.isInFront()) await this.#begin(request, progress);
    this.#isStarting = false;
  }

  async #begin(request: ThreadMessage, progress: MedicalFormSavingService): Promise<void> {
    const { app, dialogs, requests } = this.services;
    app.showLoading();
    try {
      const { medicalFormId } = request.customMessageData!;
      const body = { medicalFormId, originalMessage: request };
      const [medicalFormData, isAnswered] = await Promise.all([
        requests.postJSON<MedicalFormDefinition>('getMedicalForm', body),
        this.#isAnswered(request),
      ]);
      if (isAnswered) await this.#giveUp(request, progress);
      else if (this.thread.isInFront()) this.#lead(request, progress, medicalFormData);
    } catch (error) {
      void dialogs.showMessage(error);
    } finally {
      app.hideLoading();
    }
  }

  #lead(request: ThreadMessage, progress: MedicalFormSavingService, medicalFormData: MedicalFormDefinition): void {
    const wizard = new MedicalFormWizard(this.services, progress);
    wizard.bind('done', ({ result }) => {
      const context = result as MedicalFormContext;
      wizard.close(context);
      void this.#send(request, progress, context);
    });
    wizard.start({ medicalFormData, willSendForm: true });
  }

  /** Sends the answers. If that fails, they stay on the device, and the button "Start now" of the request leads back to
   *  the last step. */
  async #send(request: ThreadMessage, progress: MedicalFormSavingService, context: MedicalFormContext): Promise<void> {
    const { dialogs, reports, user } = this.services;
    const { medicalFormData } = context;
    const { formName = '', formRequestingDoctorId, medicalFormId } = request.customMessageData!;
    if (await this.#isAnswered(request)) {
      await this.#giveUp(request, progress);
      return;
    }
    const form: CompletedMedicalForm = completedForm(context, progress.getFinish(), user.id!, formRequestingDoctorId);
    const message = {
      otherParticipant: this.thread.thread!.otherParticipant,
      messageText: '',
      allowEmptyText: true,
      systemMessageType: 'medicalFormCompletedMessage',
      suspendSendMessage: false,
      isSystemMessageCard: true,
      customMessageData: {
        messageTemplateId: MedicalFormResultService.GetTemplateCompletedCard(medicalFormData),
        formName: medicalFormData.formName || formName,
        medicalFormId,
        medicalFormData: form,
      },
      images: form.formImages,
    };
    try {
      await answers.do([request._id], () => this.thread.getMessageController().sendMessage(message));
    } catch (error) {
      void dialogs.showMessage(error);
      reports.trackEvent('medicalFormEvent', 'SendError', `Error: ${error}`);
      return;
    }
    reports.trackEvent('medicalFormEvent', 'SendSuccess');
    await this.#settle(request, progress);
  }

  /** Resolves with whether another window or device has already sent answers to this request. */
  async #isAnswered({ _id, date }: ThreadMessage): Promise<boolean> {
    const { messageService } = this.thread.getMessageController();
    const justBefore = new Date(Date.parse(date) - 1);
    // Ignores errors, because the patient sees an error message anyway if the form can't be loaded or sent.
    const news = await messageService.getNewThreadMessages(this.thread.thread!, justBefore).catch(() => []);
    const isKnown = (message: ThreadMessage) => !news.some((one) => one._id === message._id);
    const messages = [
      ...this.thread.threadMessages.map(({ originalMessage }) => originalMessage).filter(isKnown),
      ...news,
    ];
    const answered = [
      ...news.filter(({ customMessageData }) => customMessageData?.formSent),
      ...answeredRequests(messages),
    ];
    return answered.some((message) => message._id === _id);
  }

  /** Returns true if an earlier attempt only seemed to fail: the conversation already contains the answers. */
  #hasArrived(progress: MedicalFormSavingService): boolean {
    const { finish } = progress.read();
    const idOf = ({ originalMessage }: PreparedMessage) =>
      originalMessage.customMessageData?.medicalFormData?.completedFormId;
    return Boolean(finish && this.thread.threadMessages.some((card) => idOf(card) === finish.id));
  }

  async #giveUp(request: ThreadMessage, progress: MedicalFormSavingService): Promise<void> {
    void this.services.dialogs.showMessage(texts.answeredElsewhere);
    await this.#settle(request, progress);
    // Shows the answers in place of the request.
    await this.thread.getMessageController().refreshThreadView(this.thread.thread!.shareId!);
  }

  async #settle(request: ThreadMessage, progress: MedicalFormSavingService): Promise<void> {
    const marking = markAnswered(this.thread, request);
    progress.clear();
    await marking;
  }
}
