import { reactive } from 'vue';
import type { PreparedMessage } from '../../messages';
import type { AssistantMessage } from '../model/assistant-message';

/** One text of the assistant. Templates of clinics' editions use the names of these fields. */
export interface AssistantBubble {
  text: string;
  /** True until the text appears. */
  hideMessage: boolean;
  typing: boolean;
  msgBotSingle: boolean;
  msgBotFirst: boolean;
  msgBotMiddle: boolean;
  msgBotLast: boolean;
}

export interface PreparedAssistantMessage extends Omit<AssistantMessage, 'messages'> {
  messages: AssistantBubble[];
  buttons: { visible: boolean; enabled: boolean; disabled: boolean };
}

declare module '../../messages/model/prepared-message' {
  interface PreparedMessage {
    assistantMessage?: PreparedAssistantMessage;
  }
}

/** Prepares the texts of a message for the screen. With `isNew`, they appear one after the other. */
export function prepareBubbles(
  message: AssistantMessage,
  isEnabled: boolean,
  isNew: boolean,
): PreparedAssistantMessage {
  const last = message.messages.length - 1;
  return reactive({
    ...message,
    messages: message.messages.map((said, index) => ({
      text: typeof said === 'string' ? said : said.text,
      hideMessage: isNew,
      typing: false,
      msgBotSingle: last === 0,
      msgBotFirst: last > 0 && index === 0,
      msgBotMiddle: index > 0 && index < last,
      msgBotLast: last > 0 && index === last,
    })),
    buttons: { visible: Boolean(message.welcome) && !isNew, enabled: isEnabled, disabled: !isEnabled },
  });
}

/** Returns whether the message has texts of the assistant. In the message that is sent when the patient presses "Skip",
 *  `assistantMessage` is an empty object. */
export const hasBubbles = ({ originalMessage }: PreparedMessage): boolean =>
  Boolean(originalMessage.assistantMessage?.messages?.length);
