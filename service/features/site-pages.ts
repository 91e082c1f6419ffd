import { doctors } from '../demo/doctors';
import { inLanguage } from '../demo/texts';
import { typeOf } from '../http/content-types';
import { languageOf } from '../http/languages';
import { Refusal } from '../http/refusal';
import { escaped, sendPage, smallPage } from '../site/document';
import type { Feature } from '.';

/** Smaller pages and addresses of the site around the application. */
export const sitePages: Feature = (app) => {
  // Doctors can offer a link with which patients see the application with the doctor's own styles and script. The
  // doctors here have none, so these files are empty.
  app.get<{ Params: { file: string } }>('/custom-asset/:code/:page/:version/:file', ({ params }, reply) =>
    reply.type(typeOf(params.file)).send(''),
  );

  // Other applications must be registered before patients can sign in to them, and none is registered here.
  app.get('/authorize', () => {
    throw new Refusal(400, 'This application is not registered with the service.');
  });

  // Stands in for the service that returns the country of an IP address.
  app.get('/ip-lookup', () => ({ country_code: 'BG', count: 1 }));

  app.get('/apple-pass', (request, reply) => {
    const body = '<p>Wallet passes are signed by their maker. This local service has none to give.</p>';
    return sendPage(reply, smallPage({ language: languageOf(request), title: 'No pass available', body }));
  });

  app.get<{ Params: { userId: string } }>('/book-doctor/:userId', (request, reply) => {
    const doctor = doctors.find(({ doctorId }) => doctorId === request.params.userId);
    if (!doctor) throw new Refusal(404, 'There is no such doctor.');
    const language = languageOf(request);
    const body = `<p>${escaped(inLanguage(doctor.institution, language))}</p>`;
    return sendPage(reply, smallPage({ language, title: inLanguage(doctor.name, language), body }));
  });
};
