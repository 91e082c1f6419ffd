import { format, texts } from '../../localization';
import type { AssistantMessage } from '../model/assistant-message';

const newMessage = (date: Date, messages: string[]): AssistantMessage => ({
  messages,
  _date: date.toISOString(),
  _id: crypto.randomUUID(),
});

export const newWelcome = (doctor: string, date: Date): AssistantMessage => ({
  ...newMessage(date, [format(texts.assistantHello, doctor), texts.assistantTakeTest, texts.assistantHelp]),
  welcome: true,
});

export const newGoodbye = (date: Date): AssistantMessage => ({
  ...newMessage(date, [texts.assistantBye1, texts.assistantBye2, texts.assistantBye3]),
  bye: true,
});

/** 58 hours and a little. */
const SILENCE = 209_600_000;

interface Silence {
  /** of the last message; a payment doesn't count as one */
  lastDate?: Date | null;
  now: Date;
  /** The conversation ends with something that the assistant has said. */
  isAssistantLast: boolean;
  isEmpty: boolean;
  /** milliseconds, from tests */
  timeout?: number;
}

/** Whether a conversation has been silent for so long that the assistant may speak. */
export function isSilent({ isAssistantLast, isEmpty, lastDate, now, timeout }: Silence): boolean {
  if (timeout === undefined && isAssistantLast) return false;
  return isEmpty || now.getTime() - (lastDate?.getTime() ?? 0) >= (timeout ?? SILENCE);
}
