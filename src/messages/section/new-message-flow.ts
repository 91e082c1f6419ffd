import { texts } from '../../localization';
import { takeEarlierTry } from '../../shell/requests/earlier-try';
import type { Services } from '../../shell/services';
import { sendCaseHelpView } from '../help/views';
import type { ThreadRecord } from '../model/thread-record';
import { isOwnDoctors, type NewMessageContext } from '../new-message/new-message-context';
import { PatientNewMessageWizard } from '../new-message/new-message-wizard';
import type { MessageController } from './message-controller';

type Needs = Services;

/** From the first question of a new conversation to the conversation that stands there afterwards. */
export class NewMessageFlow {
  readonly wizard: PatientNewMessageWizard;
  /** where the flow has begun */
  #beginning?: { section: string; depth: number };
  /** A second press would send twice. */
  #isFinishing = false;

  constructor(
    private readonly services: Needs,
    private readonly controller: MessageController,
  ) {
    this.wizard = new PatientNewMessageWizard(services);
    this.wizard.bind('done', ({ result }) => void this.#finish(result as NewMessageContext));
  }

  /** `isHere`: see `rememberView`. */
  async start(context: NewMessageContext, isHere: () => boolean): Promise<void> {
    const { sectionService, viewService } = this.services;
    if (isOwnDoctors(context.otherRecipient) || !context.otherRecipient) {
      const specialties = await this.#specialties();
      if (!specialties) return;
      context.availableSpecialties = specialties;
    }
    if (!isHere()) return;
    // The page that explains cases belongs to the way.
    const isExplained = viewService.getCurrentViewId() === sendCaseHelpView.viewId;
    const depth = sectionService.getDepth() - (isExplained ? 1 : 0);
    this.#beginning = { section: sectionService.currentSection, depth };
    await this.wizard.start(context);
  }

  /** Nothing without a connection: a case can't be sent then. */
  async #specialties(): Promise<NewMessageContext['availableSpecialties']> {
    const { dialogs, navigation } = this.services;
    const { specialties } = await navigation.guardSlowOpening(this.controller.platformDoctors.getDoctors());
    if (specialties.length) return specialties;
    void dialogs.showMessage(texts.offlineModeMessage);
    return;
  }

  async #finish(context: NewMessageContext): Promise<void> {
    if (this.#isFinishing) return;
    this.#isFinishing = true;
    const { dialogs, loadingTool } = this.services;
    const isWritten = Boolean(context.hasNewMessage || context.hasNewMessageImages);
    try {
      const leaving = this.#leaveSteps(context, isWritten);
      // Until the conversation opens: one more step back, from where the flow has begun, would leave the application.
      const thread = await (isWritten ? loadingTool.guardSlowSave(leaving, texts.sending) : leaving);
      if (thread) await this.controller.openThread(thread);
    } catch (error) {
      void dialogs.showMessage(error);
    } finally {
      this.#isFinishing = false;
    }
  }

  /** Sends what was written, and answers the conversation once its steps are closed. Nothing for who has gone on meanwhile:
   *  they find it in the list. */
  async #leaveSteps(context: NewMessageContext, isWritten: boolean): Promise<ThreadRecord | undefined> {
    const { navigation, newMessageDraft, viewService } = this.services;
    const screen = viewService.getCurrentViewModel();
    const steps = this.#steps(context);
    const written = isWritten
      ? await takeEarlierTry(this.controller.sendNewMessage(context), this.services)
      : undefined;
    if (written) newMessageDraft.forget();
    const thread = await this.controller.messageService.findOrOpenThread(
      written ?? (context.otherRecipient as { shareId?: string }),
    );
    // A step back before "Sending..." is seen, or after another save has ended it, leads to the text that was sent: it would be
    // sent and paid again.
    const isOnTheWay = written && context.stepElementIds?.includes(viewService.getCurrentViewElementId());
    if (!isOnTheWay && viewService.getCurrentViewModel() !== screen) {
      if (steps > 0) viewService.leave(screen!, steps);
      return;
    }
    const left = this.#steps(context);
    if (left > 0) await navigation.goBackAndWait(left);
    return thread;
  }

  /** Nested flows count their views in their own way: what the section has opened since is certain. */
  #steps({ goBackSteps = 0 }: NewMessageContext): number {
    const { sectionService } = this.services;
    const isSame = this.#beginning?.section === sectionService.currentSection;
    return isSame ? sectionService.getDepth() - this.#beginning!.depth : goBackSteps;
  }
}
