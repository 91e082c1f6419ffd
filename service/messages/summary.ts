import type { ThreadMessage } from '../../src/messages';
import { inLanguage, text } from '../demo/texts';

const image = text('Image', 'Bild', 'Снимка');
const images = text('Images', 'Bilder', 'Снимки');
const voice = text('Voice message', 'Sprachnachricht', 'Гласово съобщение');
const diagnosis = text('Diagnosis', 'Diagnose', 'Диагноза');
const conclusion = text('Conclusion', 'Abschlussbericht', 'Заключение');

const labelOf = ({ audio, conclusionType, images: sent = [] }: Partial<ThreadMessage>) => {
  if (audio) return voice;
  if (conclusionType) return conclusionType === 'diagnosis' ? diagnosis : conclusion;
  if (sent.length > 0) return sent.length === 1 ? image : images;
};

/** What the list of conversations shows of a message; nothing for those that only carry data. */
export function summaryOf(message: Partial<ThreadMessage>, language: string): string {
  const label = labelOf(message);
  return message.message || (label ? inLanguage(label, language) : '');
}
