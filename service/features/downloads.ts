import { randomBytes } from 'node:crypto';
import { languageOf } from '../http/languages';
import { Refusal } from '../http/refusal';
import { escaped, sendPage, smallPage } from '../site/document';
import type { Feature } from '.';

interface FormAnswer {
  q: string;
  a?: string;
}

interface CompletedForm {
  formName?: string;
  formAnswers?: FormAnswer[];
}

/** Downloads open outside the application, where no session goes along: a code stands for the data. */
export const downloads: Feature = (app) => {
  const prepared = new Map<string, { data: CompletedForm; language?: string }>();

  app.post<{ Body: { customCodeData: { data: CompletedForm; language?: string } } }>(
    '/api/v1/generateDownloadCode',
    ({ patient, body }) => {
      const code = `${patient.id}${randomBytes(12).toString('hex')}`;
      prepared.set(code, body.customCodeData);
      return { code };
    },
  );

  app.get<{ Params: { code: string } }>('/download-form/:code', (request, reply) => {
    const form = prepared.get(request.params.code);
    if (!form) throw new Refusal(404, 'This download is no longer available.');
    const { formName = '', formAnswers = [] } = form.data;
    const answers = formAnswers
      .map(({ q, a = '' }) => `<dt><b>${escaped(q)}</b></dt><dd>${escaped(a)}</dd>`)
      .join('\n');
    const language = form.language ?? languageOf(request);
    reply.header('Content-Disposition', 'attachment; filename="form.html"');
    return sendPage(reply, smallPage({ language, title: formName, body: `<dl>${answers}</dl>` }));
  });
};
