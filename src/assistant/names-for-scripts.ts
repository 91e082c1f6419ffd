import type { PatientThreadViewModel, PreparedMessage, ThreadMessage } from '../messages';
import type { Condition } from '../records';
import { addNames } from '../shell/helpers/add-names';
import type { Services } from '../shell/services';
import { DomService } from './chat/dom-service';
import ConditionCard from './checker/cards/ConditionCard.vue';
import LabPanelCard from './checker/cards/LabPanelCard.vue';
import LabTestCard from './checker/cards/LabTestCard.vue';
import SymptomCard from './checker/cards/SymptomCard.vue';

/** "Skip" of the welcome. */
interface Press {
  target?: { textContent: string | null };
}

/** What scripts of editions call on a chat. It follows its newest row by itself. */
const chatNames = {
  questionBubble(this: DomService, text: string, delay?: number) {
    return this.botBubble(text, delay);
  },
  userBubbleWaiting(this: DomService, text: string) {
    return this.userBubble(text);
  },
  showCondition(this: DomService, condition: Condition) {
    this.showCard(ConditionCard, { condition });
  },
  addSymptomCard(this: DomService, symptom: { name: string; text: string }) {
    this.showCard(SymptomCard, symptom);
  },
  addPanelCard(this: DomService, result: object) {
    this.showCard(LabPanelCard, { result });
  },
  addLabTestCard(this: DomService, result: object) {
    this.showCard(LabTestCard, { result });
  },
  showUndo(this: DomService) {
    this.allowUndo = true;
  },
  scrollToBottom(this: DomService) {
    this.scrollToAbsoluteBottom();
  },
  scrollToLastMessage(this: DomService) {
    this.scrollToAbsoluteBottom();
  },
  isLastMessageAQuestion(this: DomService) {
    return this.groups.at(-1)?.side === 'bot';
  },
  removeSignatureArea(this: DomService) {
    this.removeAnswerArea();
  },
};

/** The assistant of one conversation. */
function nameAssistant(thread: PatientThreadViewModel): void {
  const { assistantService } = thread;
  const skip = assistantService.skip.bind(assistantService);
  addNames(assistantService, {
    render(): boolean {
      assistantService.onRead();
      return assistantService.blocksWriting();
    },
    start: () => thread.startAssistant(),
    prepareAssistantMessage: (card: PreparedMessage) => assistantService.onCard(card),
  });
  // The conversation asks by the same name whether a message is left out.
  Object.assign(assistantService, {
    skip: (what: Press | ThreadMessage) => ('_id' in what ? skip(what) : thread.skipAssistant(what)),
  });
  addNames(thread, {
    get assistantRunning() {
      return assistantService.blocksWriting() || assistantService.followsMessages();
    },
    get showAssistant() {
      return assistantService.blocksWriting();
    },
    checkForAssistant: () => assistantService.onRead(),
    prepareAssistantMessage: (card: PreparedMessage) => assistantService.onCard(card),
  });
}

/** What scripts of editions find of the assistant beside what the application calls itself. */
export function publishForScripts({ messageController }: Services): void {
  addNames(DomService.prototype, chatNames);
  messageController.bind('threadViewModelCreated', ({ threadViewModel }) => nameAssistant(threadViewModel));
}
