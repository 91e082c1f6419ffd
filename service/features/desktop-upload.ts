import { randomInt } from 'node:crypto';
import { inLanguage, type Text, text } from '../demo/texts';
import { MOST_BYTES, saveUpload } from '../documents/upload';
import { languageOf } from '../http/languages';
import { readForm } from '../http/read-form';
import { Refusal } from '../http/refusal';
import { escaped, sendPage, smallPage } from '../site/document';
import type { Patient, Person } from '../world';
import type { Feature } from '.';

/** milliseconds: somewhat longer than the phone shows the code */
const LIFE = 40_000;

interface UploadCode {
  patient: Patient;
  person: Person;
  shareId?: string;
  end: number;
}

const words = {
  title: text('Upload medical images', 'Medizinische Bilder hochladen', 'Качване на медицински изображения'),
  code: text(
    'Enter the code shown in the Vemora app on your phone',
    'Geben Sie den Code ein, den die Vemora-App auf Ihrem Telefon zeigt',
    'Въведете кода от приложението Vemora на телефона си',
  ),
  files: text('Select files', 'Dateien auswählen', 'Изберете файлове'),
  upload: text('Upload', 'Hochladen', 'Качване'),
  done: text(
    'You can find your images in the Vemora app, under Images and documents.',
    'Sie finden Ihre Bilder in der Vemora-App unter „Bilder und Dokumente“.',
    'Ще намерите изображенията си в приложението Vemora, в „Изображения и документи“.',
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

/** Who is signed in on the computer needs no code. */
function uploadPage(language: string, needsCode: boolean, problem?: Text): string {
  const say = (value: Text) => escaped(inLanguage(value, language));
  const style = `<style>
    input, button { box-sizing: border-box; max-width: 100%; margin-top: .4rem; padding: .6rem .8rem; font: inherit }
    [name=code] { width: 10em; letter-spacing: .12em }
    [name=image] { padding-inline: 0 }
    </style>`;
  const code = `<p><label>${say(words.code)}<br>
    <input name="code" inputmode="numeric" autocomplete="one-time-code" required autofocus></label></p>`;
  const body = `${style}${problem ? `<p role="alert"><b>${say(problem)}</b></p>` : ''}
    <form method="post" action="/upload" enctype="multipart/form-data">
    ${needsCode ? code : ''}
    <p><label>${say(words.files)}<br><input type="file" name="image" multiple required></label></p>
    <p><button>${say(words.upload)}</button></p>
    </form>`;
  return smallPage({ language, title: inLanguage(words.title, language), body });
}

/** Large pictures come from a computer, where nobody may be signed in: a code from the phone says whose they are. */
export const desktopUpload: Feature = (app) => {
  const codes = new Map<string, UploadCode>();

  app.post<{ Body: { securityKey?: string; shareId?: string } }>(
    '/api/v1/requestUploadCode',
    ({ body, patient, person }) => {
      if (!body?.securityKey || body.securityKey !== patient.publicKey) throw new Refusal(400);
      const now = Date.now();
      for (const [code, { end }] of codes) if (end < now) codes.delete(code);
      let code: string;
      do code = String(randomInt(100_000, 1_000_000));
      while (codes.has(code));
      codes.set(code, { patient, person, shareId: body.shareId, end: now + LIFE });
      return { code };
    },
  );

  app.get('/upload', (request, reply) => sendPage(reply, uploadPage(languageOf(request), !request.visitor)));

  app.post('/upload', { bodyLimit: MOST_BYTES }, async (request, reply) => {
    const language = languageOf(request);
    const { visitor } = request;
    const form = await readForm(request);
    const entered = (form.fields.code ?? '').replace(/\s/g, '');
    const code = codes.get(entered);
    const owner = code && code.end > Date.now() ? code : visitor && { patient: visitor, person: visitor };
    if (!owner) return sendPage(reply.code(400), uploadPage(language, true, words.wrongCode));
    // Good for one use, also while that is still under way.
    codes.delete(entered);
    try {
      await saveUpload(owner.person, form);
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      return sendPage(reply.code(400), uploadPage(language, !visitor, words.wrongFiles));
    }
    const shareId = code?.shareId;
    owner.patient.push({ type: 'imageDesktopUpload', ...(shareId && { shareId }) });
    const body = `<p>${escaped(inLanguage(words.done, language))}</p>`;
    return sendPage(reply, smallPage({ language, title: inLanguage(words.title, language), body }));
  });
};
