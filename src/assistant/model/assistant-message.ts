import type { IsoDate } from '../../shell/requests/wire-types';
import type { BotSummary } from './bot-summary';

/** A greeting or a goodbye of a doctor's assistant. */
export interface AssistantMessage {
  welcome?: true;
  bye?: true;
  /** one bubble each */
  messages: (string | { text: string })[];
  _date: IsoDate;
  _id: string;
  /** the welcome was answered */
  skip?: true;
}

/** What a conversation message carries for the assistant. */
export interface AssistantMessageFields {
  botData?: BotSummary;
  /** empty when the patient skipped the test */
  assistantMessage?: AssistantMessage | Record<string, never>;
  /** Set on the device: shown, but not sent. */
  assistantMessageNew?: boolean;
}
