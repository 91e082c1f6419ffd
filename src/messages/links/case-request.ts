import type { StoredShare } from '../../doctors';
import type { ImageRecord } from '../../documents';
import { texts } from '../../localization';
import { takeEarlierTry } from '../../shell/requests/earlier-try';
import { type OwnAddress, operations } from '../../shell/requests/operations';
import { RequestError } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import { Arrivals } from '../data/arrivals';
import type { ThreadRecord } from '../model/thread-record';
import { PatientNewMessageViewModel } from '../new-message/message/new-message-view-model';
import type { NewMessageContext, Recipient } from '../new-message/new-message-context';
import { SelectPatientViewModel } from '../new-message/select-patient-view-model';
import { NewMessageViews } from '../views';

/** what was entered for it */
interface CaseData {
  messageText?: string;
  images?: ImageRecord[];
  hasNewMessage?: boolean;
  childId?: string;
}

/** A case that a link begins, such as one of a campaign: it names the operation of the service that takes it. */
export class CaseRequest {
  #isSending = false;
  /** by person: see `RecordSender` */
  readonly #forms: Record<string, object> = {};

  constructor(private readonly services: Services) {}

  /** Resolves when the first step is shown; rejects with a text for the patient. */
  async start(operation: string): Promise<void> {
    const path = casePath(operation);
    if (!path) throw texts.linkCannotBeOpened;
    const { profileService, user } = this.services;
    const [hasFamilyMembers, skipsMessage] = await Promise.all([
      profileService.hasFamilyMembers(),
      user.getFeatureFlag('skipCaseMessagePage'),
    ]);
    const depth = this.services.sectionService.getDepth();
    const send = (caseData: CaseData) => this.#send(path, caseData, depth);
    if (hasFamilyMembers) this.#choosePatient(Boolean(skipsMessage), send);
    else if (skipsMessage) await send({ messageText: '', hasNewMessage: true });
    else this.#write(undefined, send);
  }

  #choosePatient(skipsMessage: boolean, send: (caseData: CaseData) => void): void {
    const choice = new SelectPatientViewModel(this.services);
    choice.bind('exit', () => this.services.navigation.goBack(1));
    choice.bind('done', ({ result = {} }) => {
      if (skipsMessage) send(result);
      else this.#write((result as { childId?: string }).childId, send);
    });
    choice.load(NewMessageViews.selectPatient);
  }

  #write(childId: string | undefined, send: (caseData: CaseData) => void): void {
    const context: NewMessageContext = {
      otherRecipientPreselected: true,
      additionalData: { askForMyself: true },
      otherRecipient: { originalShare: {}, ...(childId && { childId }) } as Recipient,
    };
    const message = new PatientNewMessageViewModel(this.services);
    message.bind('exit', () => this.services.navigation.goBack(childId ? 2 : 1));
    message.bind('done', ({ result }) => send({ ...result, ...(childId && { childId }) }));
    message.load(NewMessageViews.newMessage, context);
  }

  async #send(path: OwnAddress, caseData: CaseData, depth: number): Promise<void> {
    if (this.#isSending) return;
    this.#isSending = true;
    const { dialogs, loadingTool, messageController } = this.services;
    try {
      const thread = await loadingTool.guardSlowSave(this.#leaveSteps(path, caseData, depth), texts.sending);
      if (thread) await messageController.openThread(thread);
    } catch (error) {
      // A campaign that is over has no operation any more: another try can't help.
      const isOver = error instanceof RequestError && error.status === 404;
      void dialogs.showMessage(isOver ? texts.linkCannotBeOpened : error);
    } finally {
      this.#isSending = false;
    }
  }

  /** Answers the conversation once the case is there and its steps are closed. Nothing for who has gone on meanwhile: they find
   *  it in the list. */
  async #leaveSteps(path: OwnAddress, caseData: CaseData, depth: number): Promise<ThreadRecord | undefined> {
    const { messageController, navigation, newMessageDraft, sectionService, viewService } = this.services;
    const screen = viewService.getCurrentViewModel();
    const steps = sectionService.getDepth() - depth;
    const share = await takeEarlierTry(this.#make(path, caseData), this.services);
    newMessageDraft.forget();
    const thread = messageController.messageService.addDbThread(share);
    if (viewService.getCurrentViewModel() !== screen) {
      if (steps > 0) viewService.leave(screen!, steps);
      return;
    }
    if (steps > 0) await navigation.goBackAndWait(steps);
    return thread;
  }

  /** Whatever is corrected after a lost answer, each person's case is one. */
  async #make(path: OwnAddress, caseData: CaseData): Promise<StoredShare> {
    const { messageController, recordSender, requests } = this.services;
    const { childId = '', images, messageText: message = '' } = caseData;
    const arrivals = new Arrivals(this.services, messageController.messageService.cache);
    const sent = { message, images, caseData: { childId } };
    this.#forms[childId] ??= {};
    return recordSender.send({
      what: [path, caseData],
      form: this.#forms[childId],
      lasts: Number.POSITIVE_INFINITY,
      before: () => arrivals.before(sent),
      send: async () => {
        const reply = await requests.postJSON<{ share: StoredShare }>(path, { caseData }, { addPrivateKey: true });
        return reply.share;
      },
      find: async (before, given) => (await arrivals.find(sent, before, arrivals.shown, given))?.thread,
      fixed: caseData,
    });
  }
}

/** Anybody can write such a link, and the patient's private key goes along. So nothing for an operation that this
 *  application uses for something else, nor for a path that a server on the way might read as another one. */
export function casePath(operation: string): OwnAddress | undefined {
  const segments = operation.split('/');
  const name = segments[0]!.toLowerCase();
  const isForCases = /^[\w-]+$/.test(name) && !operations.some((own) => own.toLowerCase() === name);
  if (!isForCases || segments.some((segment) => /^\.{1,2}$|[%\\]/.test(segment))) return;
  return segments.map(encodeURIComponent).join('/') as OwnAddress;
}
