import type { FastifyReply, FastifyRequest } from 'fastify';
import { escaped } from '../site/document';
import type { Patient } from '../world';
import { SIGN_IN_PATH } from './partner';
import type { PartnerSite } from './site';

/** Returns the signed-in patient. Anybody else gets a page with a link to the sign-in, which leads back to the same
 *  address. A sent form is first turned into an address with its values, so that nothing gets lost. */
export function requirePatient(site: PartnerSite, request: FastifyRequest, reply: FastifyReply): Patient | undefined {
  if (request.visitor) return request.visitor;
  if (request.method === 'POST') {
    const chosen = new URLSearchParams((request.body ?? {}) as Record<string, string>);
    void reply.redirect(`${request.url}?${chosen}`, 303);
    return;
  }
  const { say } = site.reader(request);
  void site.send(request, reply, {
    title: say('signIn'),
    body: `<p><a class="main" href="${escaped(site.application(request) + SIGN_IN_PATH + request.url)}">${say('toSignIn')}</a></p>`,
    tell: { message: 'ordavioNotAuthorized' },
  });
  return;
}
