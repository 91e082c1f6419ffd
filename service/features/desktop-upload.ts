import { randomInt } from 'node:crypto';
import type { FastifyRequest } from 'fastify';
import type { ImageRecord } from '../../src/documents';
import { inLanguage, spoken, type Text, text } from '../demo/texts';
import { MOST_BYTES, saveUpload } from '../documents/upload';
import { languageOf } from '../http/languages';
import { type ReceivedForm, readForm } from '../http/read-form';
import { Refusal } from '../http/refusal';
import { personOf } from '../messages/cards/card';
import { Conversation } from '../messages/conversation';
import { letDoctorAnswer } from '../messages/doctor';
import { escaped, sendPage, smallPage } from '../site/document';
import type { Patient, Person } from '../world';
import type { Feature } from '.';

/** Time in milliseconds for which a code is valid, somewhat longer than the phone shows it. */
const LIFE = 40_000;
/** Longest time in milliseconds that an upload may take. An expired code is kept for this time, because an upload may
 *  have begun before the code expired. */
const LONGEST = 3_600_000;

/** Person whose pictures are uploaded, and the conversation that receives them, if any. */
interface Target {
  patient: Patient;
  person: Person;
  conversation?: Conversation;
}

interface UploadCode extends Target {
  end: number;
}

/** Query of the upload page: the conversation from which the page was opened. */
interface OfConversation {
  Querystring: { shareId?: string };
}

const words = {
  title: text('Upload medical images', 'Medizinische Bilder hochladen', 'Качване на медицински изображения'),
  code: text(
    'Enter the code shown in the Vemora app on your phone',
    'Geben Sie den Code ein, den die Vemora-App auf Ihrem Telefon zeigt',
    'Въведете кода от приложението Vemora на телефона си',
  ),
  whose: text('Whose images are these?', 'Von wem sind die Bilder?', 'На кого са изображенията?'),
  files: text('Select files', 'Dateien auswählen', 'Изберете файлове'),
  upload: text('Upload', 'Hochladen', 'Качване'),
  done: text(
    'You can find your images in the Vemora app, under Images and documents.',
    'Sie finden Ihre Bilder in der Vemora-App unter „Bilder und Dokumente“.',
    'Ще намерите изображенията си в приложението Vemora, в „Изображения и документи“.',
  ),
  sent: text(
    'Your images are in the conversation with {0}.',
    'Ihre Bilder stehen im Gespräch mit {0}.',
    'Изображенията Ви са в разговора с {0}.',
  ),
  wrongCode: text(
    'This code is wrong or no longer valid. Please enter the one that your phone shows now.',
    'Dieser Code ist falsch oder abgelaufen. Bitte geben Sie den ein, den Ihr Telefon jetzt zeigt.',
    'Този код е грешен или вече не е валиден. Моля, въведете кода, който телефонът Ви показва сега.',
  ),
  wrongFiles: text(
    'Please select image files or zip files containing images.',
    'Bitte wählen Sie Bilddateien oder ZIP-Dateien mit Bildern aus.',
    'Моля, изберете изображения или zip файлове с изображения.',
  ),
} satisfies Record<string, Text>;

/** Returns where uploaded pictures go. If there is a conversation, its person is used instead of `person`. */
function targetOf(patient: Patient, person: Person, shareId?: string): Target {
  if (!shareId) return { patient, person };
  const conversation = Conversation.find(patient, shareId);
  return { patient, person: personOf(conversation), conversation };
}

/** Returns the upload form. Patients who are signed in on this computer (`own`) need no code. */
function uploadPage(language: string, own?: Target, problem?: Text): string {
  const say = (value: Text) => escaped(inLanguage(value, language));
  const style = `<style>
    input, button, select { box-sizing: border-box; max-width: 100%; margin-top: .4rem; padding: .6rem .8rem; font: inherit }
    [name=code] { width: 10em; letter-spacing: .12em }
    [name=image] { padding-inline: 0 }
    </style>`;
  const code = `<p><label>${say(words.code)}<br>
    <input name="code" inputmode="numeric" autocomplete="one-time-code" required autofocus></label></p>`;
  const people = own ? [own.patient, ...own.patient.family.values()] : [];
  const names = people.map(
    (person) => `<option value="${person.id}">${escaped(String(person.records('profile')[0]?.firstName ?? ''))}`,
  );
  // Left out if there is a conversation, because each conversation belongs to one person.
  const whose = `<p><label>${say(words.whose)}<br><select name="person">${names.join('')}</select></label></p>`;
  const body = `${style}${problem ? `<p role="alert"><b>${say(problem)}</b></p>` : ''}
    <form method="post" enctype="multipart/form-data">
    ${own ? '' : code}${people.length > 1 && !own?.conversation ? whose : ''}
    <p><label>${say(words.files)}<br><input type="file" name="image" multiple required></label></p>
    <p><button>${say(words.upload)}</button></p>
    </form>`;
  return smallPage({ language, title: inLanguage(words.title, language), body });
}

/** Stores the pictures and, if there is a conversation, sends them to its doctor. Resolves with the text for the
 *  page. */
async function take({ conversation, patient, person }: Target, form: ReceivedForm, language: string): Promise<string> {
  const images = (await saveUpload(person, form)) as unknown as ImageRecord[];
  if (!conversation) {
    patient.push({ type: 'imageDesktopUpload' });
    return inLanguage(words.done, language);
  }
  const message = conversation.addOwn({ message: '', images: structuredClone(images) });
  patient.push({ type: 'imageDesktopUpload', shareId: message.shareId, messageId: message._id });
  letDoctorAnswer(conversation, message);
  return inLanguage(words.sent, language).replace('{0}', () => spoken(conversation.doctor.doctorName, language));
}

/** Upload page for large pictures from a computer. A code from the phone says whose pictures they are, because the
 *  patient may not be signed in on the computer. */
export const desktopUpload: Feature = (app) => {
  const codes = new Map<string, UploadCode>();

  app.post<{ Body: { securityKey?: string; shareId?: string } }>(
    '/api/v1/requestUploadCode',
    ({ body, patient, person }) => {
      if (!body?.securityKey || body.securityKey !== patient.publicKey) throw new Refusal(400);
      const now = Date.now();
      for (const [code, { end }] of codes) if (end + LONGEST < now) codes.delete(code);
      let code: string;
      do code = String(randomInt(100_000, 1_000_000));
      while (codes.has(code));
      codes.set(code, { ...targetOf(patient, person, body.shareId), end: now + LIFE });
      return { code };
    },
  );

  const ownTarget = ({ query, visitor }: FastifyRequest<OfConversation>) =>
    visitor && targetOf(visitor, visitor, query.shareId);

  app.get<OfConversation>('/upload', (request, reply) =>
    sendPage(reply, uploadPage(languageOf(request), ownTarget(request))),
  );

  app.post<OfConversation>('/upload', { bodyLimit: MOST_BYTES }, async (request, reply) => {
    const begun = Date.now();
    const language = languageOf(request);
    const own = ownTarget(request);
    const form = await readForm(request);
    const { code: entered = '', person: id = '' } = form.fields;
    const digits = entered.replace(/\s/g, '');
    const code = codes.get(digits);
    const ofFamily = own && { ...own, person: own.patient.family.get(id) ?? own.person };
    // An upload is accepted if it began before its code expired, even if it ended later.
    const target = code && code.end > begun ? code : ofFamily;
    if (!target) return sendPage(reply.code(400), uploadPage(language, undefined, words.wrongCode));
    // Deletes the code before the pictures are stored, because the patient may press "Upload" twice.
    codes.delete(digits);
    try {
      const said = await take(target, form, language);
      return sendPage(
        reply,
        smallPage({ language, title: inLanguage(words.title, language), body: `<p>${escaped(said)}</p>` }),
      );
    } catch (error) {
      // The page asks for another file, and the code on the phone must fit that one, too.
      if (code) codes.set(digits, code);
      if (!(error instanceof Refusal)) throw error;
      return sendPage(reply.code(400), uploadPage(language, own, words.wrongFiles));
    }
  });
};
