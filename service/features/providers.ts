import { readFile } from 'node:fs/promises';
import { languageOf, pageLanguage } from '../http/languages';
import { Refusal } from '../http/refusal';
import { siteAddress } from '../http/site-address';
import { type AuthorizeQuery, answerPage, choosePage } from '../providers/pages';
import { otherProviders } from '../providers/people';
import { builtPage } from '../site/built-page';
import { sendPage, smallPage } from '../site/document';
import type { Feature } from '.';

const script = (name: string) => readFile(new URL(`../providers/scripts/${name}.js`, import.meta.url), 'utf8');

/** Pages that complete a sign-in at a provider, each with the form field that contains the token. */
const responses = [
  { path: '/apple-code', page: 'apple-response', field: 'id_token' },
  { path: '/facebook-code', page: 'facebook-response', field: 'access_token' },
];

/** Simulates the sign-in providers, and serves the site's own pages that receive the tokens. */
export const providers: Feature = (app, world) => {
  for (const provider of otherProviders) {
    app.get(`/providers/${provider}/library.js`, async (_request, reply) => {
      const parts = [await script('ask'), await script(provider)];
      const library = `(() => {\nconst folder = new URL('./', document.currentScript.src);\n${parts.join('\n')}})();\n`;
      return reply.type('text/javascript; charset=utf-8').send(library);
    });
    app.get<{ Querystring: AuthorizeQuery }>(`/providers/${provider}/auth/authorize`, (request, reply) => {
      const { email, ...query } = request.query;
      // The reply is a form that submits itself to `redirect_uri`, so a `javascript:` address there would run as a
      // script.
      if (query.redirect_uri && query.redirect_uri !== `${siteAddress(request)}/apple-code`)
        throw new Refusal(400, 'This address is not registered with the provider.');
      if (email) return sendPage(reply, answerPage(world, provider, email.trim().toLowerCase(), query));
      return sendPage(reply, choosePage(world, provider, query, pageLanguage(query.language) ?? languageOf(request)));
    });
  }

  for (const { path, page, field } of responses)
    app.post<{ Body: Record<string, string> | undefined }>(path, async ({ body = {} }, reply) =>
      sendPage(reply, await builtPage(app, `${page}.bg`, 'token', body[field] ?? '')),
    );

  // The phone's application reads the token from this address and closes the window before the page has loaded.
  app.get('/apple-handover', (request, reply) =>
    sendPage(reply, smallPage({ language: languageOf(request), title: 'Vemora', body: '' })),
  );
};
