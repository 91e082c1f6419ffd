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

/** Milliseconds of silence before the assistant speaks: a little more than 58 hours. */
const SILENCE = 209_600_000;

interface Silence {
  /** Date of the last message. Undefined if that message was about a payment: the assistant then speaks at once. */
  lastDate?: Date | null;
  now: Date;
  /** True if the last message is from the assistant. */
  isAssistantLast: boolean;
  isEmpty: boolean;
  /** Milliseconds that replace `SILENCE`. A tester can set them in the device's storage. */
  timeout?: number;
}

/** Returns whether the conversation has been silent long enough for the assistant to speak. */
export function isSilent({ isAssistantLast, isEmpty, lastDate, now, timeout }: Silence): boolean {
  // The assistant speaks twice in a row only for testers, who set `timeout`.
  if (timeout === undefined && isAssistantLast) return false;
  return isEmpty || now.getTime() - (lastDate?.getTime() ?? 0) >= (timeout ?? SILENCE);
}
