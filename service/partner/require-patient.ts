import type { FastifyReply, FastifyRequest } from 'fastify';
import type { Patient } from '../world';
import type { PartnerSite } from './site';

/** Who is signed in; anybody else gets a page that says so, and the application around it signs them in again. */
export function requirePatient(site: PartnerSite, request: FastifyRequest, reply: FastifyReply): Patient | undefined {
  if (request.visitor) return request.visitor;
  const { say } = site.reader(request);
  void site.send(request, reply, {
    title: say('signIn'),
    body: `<p><a class="main" href="${site.application(request)}/m-login/">${say('toApplication')}</a></p>`,
    tell: { message: 'ordavioNotAuthorized' },
  });
  return;
}
