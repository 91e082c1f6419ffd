import { texts } from '../../localization';
import { takeEarlierTry } from '../../shell/requests/earlier-try';
import type { Services } from '../../shell/services';
import { sendCaseHelpView } from '../help/views';
import type { ThreadRecord } from '../model/thread-record';
import { isOwnDoctors, type NewMessageContext } from '../new-message/new-message-context';
import { PatientNewMessageWizard } from '../new-message/new-message-wizard';
import type { MessageController } from './message-controller';

type Needs = Services;

/** Steps of a new conversation. They begin with the first question, and end when the conversation opens. */
export class NewMessageFlow {
  readonly wizard: PatientNewMessageWizard;
  /** Section in which the first step was opened, and the number of views that were open there. */
  #beginning?: { section: string; depth: number };
  /** True while the steps are being finished. A second press is then ignored, so that the message isn't sent twice. */
  #isFinishing = false;

  constructor(
    private readonly services: Needs,
    private readonly controller: MessageController,
  ) {
    this.wizard = new PatientNewMessageWizard(services);
    this.wizard.bind('done', ({ result }) => void this.#finish(result as NewMessageContext));
  }

  /** Starts the steps. `isHere` returns whether the user is still on the view where the button was pressed. */
  async start(context: NewMessageContext, isHere: () => boolean): Promise<void> {
    const { sectionService, viewService } = this.services;
    if (isOwnDoctors(context.otherRecipient) || !context.otherRecipient) {
      const specialties = await this.#specialties();
      if (!specialties) return;
      context.availableSpecialties = specialties;
    }
    if (!isHere()) return;
    // Doesn't count the help screen in `depth`, so that patients don't return to that screen after sending a case.
    const isExplained = viewService.getCurrentViewId() === sendCaseHelpView.viewId;
    const depth = sectionService.getDepth() - (isExplained ? 1 : 0);
    this.#beginning = { section: sectionService.currentSection, depth };
    await this.wizard.start(context);
  }

  async #specialties(): Promise<NewMessageContext['availableSpecialties']> {
    const { dialogs, navigation } = this.services;
    const { specialties } = await navigation.guardSlowOpening(this.controller.platformDoctors.getDoctors());
    // `getDoctors` never rejects: if loading fails, `specialties` is empty.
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
      // Blocks the page until the steps are closed: repeated presses on "back" during a slow save could leave the
      // application.
      const thread = await (isWritten ? loadingTool.guardSlowSave(leaving, texts.sending) : leaving);
      if (thread) await this.controller.openThread(thread);
    } catch (error) {
      void dialogs.showMessage(error);
    } finally {
      this.#isFinishing = false;
    }
  }

  /** Sends the message if the patient has written one, and closes the steps. Resolves with the conversation that should
   *  open, or with undefined if the user has left the steps meanwhile. */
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
    // True if the message was sent and the user is still in one of its steps. This may be an earlier step, to which
    // they have gone back while the message was being sent. All steps are then closed, because the user could otherwise
    // send the message again from there.
    const isOnTheWay = written && context.stepElementIds?.includes(viewService.getCurrentViewElementId());
    if (!isOnTheWay && viewService.getCurrentViewModel() !== screen) {
      if (steps > 0) viewService.leave(screen!, steps);
      return;
    }
    const left = this.#steps(context);
    if (left > 0) await navigation.goBackAndWait(left);
    return thread;
  }

  /** Returns how many views must be closed to get back to where the patient began the new message. */
  #steps({ goBackSteps = 0 }: NewMessageContext): number {
    const { sectionService } = this.services;
    const isSame = this.#beginning?.section === sectionService.currentSection;
    // In the same section, this is the number of views opened since the patient began the new message. In another
    // section they can't be counted, so `goBackSteps` is used. It counts only the screens of the new message, not other
    // views that were opened in between.
    return isSame ? sectionService.getDepth() - this.#beginning!.depth : goBackSteps;
  }
}
