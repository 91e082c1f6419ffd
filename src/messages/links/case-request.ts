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

/** Data that the patient has entered for the case. */
interface CaseData {
  messageText?: string;
  images?: ImageRecord[];
  hasNewMessage?: boolean;
  childId?: string;
}

/** Case that is started by a link, for example in a campaign. The link contains the path on the service to which the
 *  case is sent. */
export class CaseRequest {
  #isSending = false;
  /** For each family member, by id, an empty object that stands for the case about this person. `RecordSender` gets the
   *  same object with each attempt. So it recognises a repeated attempt to send the same case, even if the patient has
   *  corrected the text in the meantime. */
  readonly #forms: Record<string, object> = {};

  constructor(private readonly services: Services) {}

  /** Starts the case. `operation` is the path from the link. */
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
      // The service answers with 404 if the link has expired.
      const isOver = error instanceof RequestError && error.status === 404;
      void dialogs.showMessage(isOver ? texts.linkCannotBeOpened : error);
    } finally {
      this.#isSending = false;
    }
  }

  /** Sends the case, closes its screens, and resolves with the conversation that should open. */
  async #leaveSteps(path: OwnAddress, caseData: CaseData, depth: number): Promise<ThreadRecord | undefined> {
    const { messageController, navigation, newMessageDraft, sectionService, viewService } = this.services;
    const screen = viewService.getCurrentViewModel();
    const steps = sectionService.getDepth() - depth;
    const share = await takeEarlierTry(this.#make(path, caseData), this.services);
    newMessageDraft.forget();
    const thread = messageController.messageService.addDbThread(share);
    // If the patient has gone to another view, the conversation doesn't open.
    if (viewService.getCurrentViewModel() !== screen) {
      if (steps > 0) viewService.leave(screen!, steps);
      return;
    }
    if (steps > 0) await navigation.goBackAndWait(steps);
    return thread;
  }

  /** Sends the case, or finds the one that an earlier attempt has created. */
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

/** Returns undefined if the path isn't safe: `operation` comes from a link, and anybody can write links. */
export function casePath(operation: string): OwnAddress | undefined {
  const segments = operation.split('/');
  const name = segments[0]!.toLowerCase();
  // `operations` lists the requests that the application itself sends to the service. A link must not start one of
  // them, because it would be sent as if the patient had asked for it.
  const isForCases = /^[\w-]+$/.test(name) && !operations.some((own) => own.toLowerCase() === name);
  if (!isForCases || segments.some((segment) => /^\.{1,2}$|[%\\]/.test(segment))) return;
  return segments.map(encodeURIComponent).join('/') as OwnAddress;
}
