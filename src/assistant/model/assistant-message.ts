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
  /** True for a welcome that is over: the patient has pressed "Skip" or finished the symptom checker. */
  skip?: true;
}

/** Fields of a conversation message that belong to the assistant. */
export interface AssistantMessageFields {
  botData?: BotSummary;
  /** Welcome or goodbye of the assistant. An empty object marks the patient's own reply "Skip". */
  assistantMessage?: AssistantMessage | Record<string, never>;
  /** True for a welcome that the patient hasn't answered yet. Such a welcome exists only on this device. */
  assistantMessageNew?: boolean;
}
