import { format, texts } from '../../localization';
import type { BotSummary } from '../model/bot-summary';
import { inLanguage } from '../model/language-map';

/** Returns the names of the symptoms for the card of a summary. If there are five or more, returns two names and a text
 *  that says how many others there are. */
export function summarySymptoms({ present = [] }: Partial<BotSummary>): string[] {
  const names = present.map(({ name }) => inLanguage(name));
  return names.length < 5 ? names : [...names.slice(0, 2), format(texts.assistantMoreSymptoms, names.length - 2)];
}
