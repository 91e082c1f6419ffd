/*
 * Gives chats, assistants and conversation threads the additional names that scripts of clinics
 * call. `publishForScripts` adds the chat methods to `DomService.prototype`, and names the
 * assistant of a thread when `threadViewModelCreated` is triggered. Some methods only forward to
 * existing ones under another name, while those that use `drawCard` return the finished element
 * for the script to work with.
 */
import { h, render, type VNode } from 'vue';
import { texts } from '../localization';
import type { PatientThreadViewModel, PreparedMessage, ThreadMessage } from '../messages';
import type { Condition } from '../records';
import { addNames } from '../shell/helpers/add-names';
import ActionButton from '../shell/parts/ActionButton.vue';
import CardBox from '../shell/parts/CardBox.vue';
import type { Services } from '../shell/services';
import { DomService } from './chat/dom-service';
import ConditionCard from './checker/cards/ConditionCard.vue';
import LabPanelCard from './checker/cards/LabPanelCard.vue';
import LabTestCard from './checker/cards/LabTestCard.vue';
import ResultCard from './checker/cards/ResultCard.vue';
import SymptomCard from './checker/cards/SymptomCard.vue';
import type { PanelResult } from './checker/labs/lab-panel-view-model';
import type { BotLabResult } from './model/bot-summary';

/** Press on the button "Skip" of the welcome. */
interface Press {
  target?: { textContent: string | null };
}

/**
 * Brings an element that is already drawn into the chat. `append` moves the node itself and
 * doesn't clone it, so listeners that a script has added stay attached.
 */
const Place = ({ element }: { element: Element }) => h('div', { onVnodeMounted: ({ el }) => el!.append(element) });
Place.props = ['element'];

/** Adds a card and draws it immediately, so that the calling script can add listeners to its buttons. */
function drawCard(chat: DomService, card: VNode): Element {
  const element = document.createElement('div');
  // Vue's `render` fills the element synchronously, so the buttons exist when the method returns.
  // The card is drawn outside the application's component tree, and therefore gets no values
  // provided there.
  render(card, element);
  chat.showCard(Place, { element });
  return element;
}

const nothing = () => {};

/** Methods that scripts of clinics call on a chat. */
const chatNames = {
  // `this` is the chat on which the script calls the method, so these methods can't be detached
  // from their chat.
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
  addPanelCard(this: DomService, result: PanelResult) {
    return drawCard(this, h(LabPanelCard, { result }));
  },
  addLabTestCard(this: DomService, result: BotLabResult) {
    return drawCard(this, h(LabTestCard, { result }));
  },
  showResultCard(this: DomService) {
    // The handlers do nothing, because the script reacts to the buttons through its own listeners
    // on the returned element.
    return drawCard(this, h(ResultCard, { onShow: nothing, onRestart: nothing }));
  },
  showAssistantComplete(this: DomService) {
    // Passed as the `buttons` slot of the card. Neither button has a handler here.
    const buttons = () => [
      h(ActionButton, { type: 'button' }, () => texts.send),
      h(ActionButton, { type: 'button', isSecond: true }, () => texts.botStartOver),
    ];
    return drawCard(this, h(CardBox, {}, { buttons }));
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
    // True for whatever the bot wrote last, even if it asks nothing. An empty chat gives false.
    return this.groups.at(-1)?.side === 'bot';
  },
  removeSignatureArea(this: DomService) {
    this.removeAnswerArea();
  },
};

/** Publishes the assistant of one conversation for scripts of clinics. */
function nameAssistant(thread: PatientThreadViewModel): void {
  const { assistantService } = thread;
  // Bound before `skip` is replaced below. Otherwise the new method would call itself without end.
  const skip = assistantService.skip.bind(assistantService);
  addNames(assistantService, {
    render(): boolean {
      // Has to run first, so that the result takes in what `onRead` changes.
      assistantService.onRead();
      return assistantService.blocksWriting();
    },
    start: () => thread.startAssistant(),
    prepareAssistantMessage: (card: PreparedMessage) => assistantService.onCard(card),
  });
  Object.assign(assistantService, {
    // Tells the two kinds of argument apart by `_id`, which a message has and a press doesn't. `{
    // target: { textContent: 'Skip' } }` thus goes to the thread, and a message to the original
    // method.
    skip: (what: Press | ThreadMessage) => ('_id' in what ? skip(what) : thread.skipAssistant(what)),
  });
  addNames(thread, {
    // Wider than `showAssistant`: also true while the assistant follows the messages without
    // blocking the patient's writing.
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

/** Publishes the functions of the assistant that only scripts of clinics use. */
export function publishForScripts({ messageController }: Services): void {
  addNames(DomService.prototype, chatNames);
  // Names are added on the creation of a thread, so this must be bound before threads are created.
  messageController.bind('threadViewModelCreated', ({ threadViewModel }) => nameAssistant(threadViewModel));
}
