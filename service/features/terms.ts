/*
 * Serves the terms as JSON and as pages, and records that a patient has accepted them.
 * `documentsIn` builds the documents in one language for both forms, so their text is the same.
 * Both routes first turn the requested language into a supported one, with English as the
 * fallback.
 */
import { termsDocuments } from '../demo/terms';
import { pageLanguage } from '../http/languages';
import { Refusal } from '../http/refusal';
import { escaped, sendPage, smallPage } from '../site/document';
import type { Feature } from '.';

type Language = keyof (typeof termsDocuments)[number]['texts'];

const documentsIn = (language: string) =>
  termsDocuments.map(({ name, priority, texts }) => {
    // The cast isn't checked at run time. A language without texts would make this destructuring
    // throw, so callers pass the result of `pageLanguage` or `'en'`.
    const { title, paragraphs } = texts[language as Language];
    // Escapes each paragraph before wrapping it, so that only the `<p>` tags added here act as
    // markup.
    const text = paragraphs.map((paragraph) => `<p>${escaped(paragraph)}</p>`).join('\n');
    return { name, language, title, priority, withSignature: false, text };
  });

export const terms: Feature = (app) => {
  app.get<{ Params: { language: string } }>('/api/v1/getAllTerms/:language', ({ params }) =>
    documentsIn(pageLanguage(params.language) ?? 'en'),
  );

  app.get<{ Params: { name: string; language: string } }>('/terms/:name/:language', ({ params }, reply) => {
    const language = pageLanguage(params.language) ?? 'en';
    const document = documentsIn(language).find(({ name }) => name === params.name);
    if (!document) throw new Refusal(404, 'There is no such document.');
    return sendPage(reply, smallPage({ language, title: document.title, body: document.text }));
  });

  // Returns no further documents: patients must agree only to `termsDocuments`.
  app.get('/api/v1/getConsentsTexts/:language', () => []);
  // Sets the flag on the patient of the request, whatever the body contains. Repeating the request
  // changes nothing.
  app.post('/api/v1/updateTermsAccepted', ({ patient }) => {
    patient.termsAccepted = true;
    return {};
  });
};
