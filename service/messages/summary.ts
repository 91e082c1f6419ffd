/*
 * Works out the short texts for the list of conversations. A message's own text wins, then the
 * name of its campaign, then a label from an ordered table of conditions. The overview of a whole
 * conversation applies this to each message and takes the last result that isn't empty, while its
 * date comes from the very last message. Because the first fitting label is used, narrow
 * conditions must stand before the general ones, such as a diagnosis before any other conclusion.
 */
import type { AssociatedDoctor } from '../../src/doctors';
import type { ThreadMessage } from '../../src/messages';
import { inLanguage, type Text, text } from '../demo/texts';

/**
 * All fields are optional, so the conditions must cope with missing ones. Those on images fall
 * back to an empty list.
 */
type Fields = Partial<ThreadMessage>;

/** Labels that the list of conversations shows for messages without a text. The first one that fits is used. */
const labels: [fits: (message: Fields) => unknown, label: Text][] = [
  [({ audio }) => audio, text('Voice message', 'Sprachnachricht', 'Гласово съобщение')],
  [({ conclusionType }) => conclusionType === 'diagnosis', text('Diagnosis', 'Diagnose', 'Диагноза')],
  [
    ({ conclusionType, customMessageData }) =>
      conclusionType === 'patientPrescription' || customMessageData?.prescription,
    text('Prescription', 'Rezept', 'Рецепта'),
  ],
  [
    ({ conclusionType }) => conclusionType === 'treatmentPlanConclusion',
    text('Treatment plan', 'Behandlungsplan', 'План за лечение'),
  ],
  [({ conclusionType }) => conclusionType, text('Conclusion', 'Abschlussbericht', 'Заключение')],
  [
    ({ systemMessageType }) => systemMessageType === 'medicalFormCompletedMessage',
    text('Completed medical form', 'Ausgefüllter Fragebogen', 'Попълнен въпросник'),
  ],
  [({ images = [] }) => images.some(isVideo), text('Video', 'Video', 'Видео')],
  [({ images = [] }) => images.length === 1 && !isPicture(images[0]!), text('Document', 'Dokument', 'Документ')],
  [({ images = [] }) => images.length > 1 && !images.every(isPicture), text('Documents', 'Dokumente', 'Документи')],
  [({ images = [] }) => images.length === 1, text('Image', 'Bild', 'Снимка')],
  [({ images = [] }) => images.length > 1, text('Images', 'Bilder', 'Снимки')],
  [
    ({ callRequestStart, isAudioCall }) => callRequestStart && isAudioCall,
    text('Audio call', 'Sprachanruf', 'Аудиоразговор'),
  ],
  [
    ({ callRequestStart, groupCallRequestStart }) => callRequestStart || groupCallRequestStart,
    text('Video call', 'Videoanruf', 'Видеоразговор'),
  ],
  [({ customMessageData }) => customMessageData?.ordavioApt, text('Appointment', 'Termin', 'Записан час')],
  [
    ({ customMessageData }) => customMessageData?.medicalFormId,
    text('Medical form request', 'Fragebogen zum Ausfüllen', 'Въпросник за попълване'),
  ],
  [
    ({ systemMessageType }) => systemMessageType === 'VideoRequestMessage',
    text('Please send a video', 'Bitte senden Sie ein Video', 'Моля, изпратете видео'),
  ],
  [
    ({ systemMessageType }) => systemMessageType === 'doctorDepositPaid',
    text('Deposit paid', 'Anzahlung erhalten', 'Платен депозит'),
  ],
  [
    ({ paymentMessage, systemMessageType }) => paymentMessage || systemMessageType === 'doctorConsultationPrepaid',
    text('Consultation', 'Konsultation', 'Консултация'),
  ],
  [
    ({ customMessageData }) => customMessageData?.messageTemplateId === 'card-paid',
    text('Payment', 'Zahlung', 'Плащане'),
  ],
  [({ customMessageData }) => customMessageData?.protocols, text('New apps', 'Neue Apps', 'Нови приложения')],
  [({ botData }) => botData, text('Symptoms', 'Symptome', 'Симптоми')],
  [({ assistantMessage }) => assistantMessage, text('Assistant', 'Assistent', 'Асистент')],
  [
    ({ requestTaken }) => requestTaken,
    text('Your case was taken', 'Ihr Anliegen wurde übernommen', 'Запитването Ви е поето'),
  ],
];

/**
 * Not part of the table, so no message gets this text through the summary. Code that needs it has
 * to import it.
 */
export const missedCall = text('Missed call', 'Verpasster Anruf', 'Пропуснат разговор');

/**
 * The type of one entry in a message's images, which can also be a video or a document.
 */
type File = NonNullable<Fields['images']>[number];
/**
 * These two checks are defined below the table that uses them. That works because the conditions
 * run only when a summary is requested, after the module has loaded.
 */
const isVideo = ({ docType }: File) => docType === 'file_video';
/**
 * An image entry without a type counts as a picture. Any other type, apart from video, ends up as
 * a document in the labels.
 */
const isPicture = ({ docType = 'file_image' }: File) => docType === 'file_image';

/** Returns the text that the list of conversations shows for a message. It is empty for messages that contain only
 *  data for the application. */
export function summaryOf(message: Fields, language: string): string {
  // Two files, one a picture and one of another type that isn't video, fail the video check and
  // the check for a single document, then fit "Documents". Two pictures fail that as well and
  // reach "Images". If one of the files is a video, the label is "Video" whatever the others are.
  // The empty list stands in when nothing fits, so that taking it apart gives an undefined label
  // instead of an error.
  const [, label] = labels.find(([fits]) => fits(message)) ?? [];
  // An empty text counts as missing here, so a message with an empty string still gets its
  // campaign name or label.
  return message.message || message.campaign?.name || (label ? inLanguage(label, language) : '');
}

/** Returns what the list shows for a conversation: the latest text, and the date of the last message. The last message
 *  can be one without a text. */
export const overviewOf = (messages: ThreadMessage[], language: string): Partial<AssociatedDoctor> => ({
  lastMessageText: messages.map((message) => summaryOf(message, language)).findLast(Boolean) ?? '',
  lastMessageDate: messages.at(-1)?.date,
});
