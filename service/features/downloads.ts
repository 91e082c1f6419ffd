/*
 * Turns a completed form into an HTML attachment in two requests. The first stores the data under
 * a new code and returns that code, and the second renders what the code points to. The map lives
 * in memory, so a restart forgets all codes.
 */
import { randomBytes } from 'node:crypto';
import type { CompletedMedicalForm } from '../../src/assistant';
import { languageOf } from '../http/languages';
import { Refusal } from '../http/refusal';
import { escaped, sendPage, smallPage } from '../site/document';
import type { Feature } from '.';

/**
 * Labels and answers come from a request body, so both are escaped before they become part of the
 * page.
 */
const terms = (rows: [term: string, text: string][]) =>
  `<dl>${rows.map(([term, text]) => `<dt><b>${escaped(term)}</b></dt><dd>${escaped(text)}</dd>`).join('\n')}</dl>`;

/** Download of a completed form. It opens outside the application, without a session, so a code in the address
 *  identifies the data. */
export const downloads: Feature = (app) => {
  const prepared = new Map<string, { data: Partial<CompletedMedicalForm>; language?: string }>();

  app.post<{ Body: { customCodeData: { data: Partial<CompletedMedicalForm>; language?: string } } }>(
    '/api/v1/generateDownloadCode',
    ({ patient, body }) => {
      // The 24 hex digits from 12 random bytes keep several forms of one patient apart.
      const code = `${patient.id}${randomBytes(12).toString('hex')}`;
      prepared.set(code, body.customCodeData);
      return { code };
    },
  );

  app.get<{ Params: { code: string } }>('/download-form/:code', (request, reply) => {
    const form = prepared.get(request.params.code);
    if (!form) throw new Refusal(404, 'This download is no longer available.');
    const { formAnswers = [], formName = '', patientData } = form.data;
    const person = (patientData?.patientProps ?? []).map(({ label, value }): [string, string] => [label, value]);
    // A question without `a` is still listed, with an empty answer.
    const answers = formAnswers.map(({ a = '', q }): [string, string] => [q, a]);
    const language = form.language ?? languageOf(request);
    reply.header('Content-Disposition', 'attachment; filename="form.html"');
    return sendPage(reply, smallPage({ language, title: formName, body: `${terms(person)}<hr>${terms(answers)}` }));
  });
};
