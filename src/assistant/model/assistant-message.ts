import type { IsoDate } from '../../shell/requests/wire-types';
import type { BotSummary } from './bot-summary';

/** Welcome or goodbye of a doctor's assistant, which is a bot. */
export interface AssistantMessage {
  welcome?: true;
  bye?: true;
  /** Texts that are shown in one bubble each. */
  messages: (string | { text: string })[];
  _date: IsoDate;
  _id: string;
  /** True if the patient has answered the welcome, either with "Skip" or by finishing the symptom checker. */
  skip?: true;
}

/** Fields of a conversation message that belong to the assistant. */
export interface AssistantMessageFields {
  botData?: BotSummary;
  /** Empty object in the message that is sent when the patient presses "Skip" in the welcome. */
  assistantMessage?: AssistantMessage | Record<string, never>;
  /** True for a welcome that the patient hasn't answered yet. Such a welcome exists only on this device. */
  assistantMessageNew?: boolean;
}
