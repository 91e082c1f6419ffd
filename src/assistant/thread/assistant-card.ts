import { reactive } from 'vue';
import type { PreparedMessage } from '../../messages';
import type { AssistantMessage } from '../model/assistant-message';

/** One text of the assistant. Templates of editions know the names of its fields. */
export interface AssistantBubble {
  text: string;
  /** It is still to come. */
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

/** `isNew`: its texts come one after the other. */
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

/** The patient's refusal carries an empty record: it is a message like any other. */
export const hasBubbles = ({ originalMessage }: PreparedMessage): boolean =>
  Boolean(originalMessage.assistantMessage?.messages?.length);
