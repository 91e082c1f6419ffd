import type { FastifyReply, FastifyRequest } from 'fastify';
import { escaped } from '../site/document';
import type { Patient } from '../world';
import { SIGN_IN_PATH } from './partner';
import type { PartnerSite } from './site';

/** Returns the signed-in patient. If nobody is signed in, asks the visitor to sign in and returns undefined. */
export function requirePatient(site: PartnerSite, request: FastifyRequest, reply: FastifyReply): Patient | undefined {
  if (request.visitor) return request.visitor;
  if (request.method === 'POST') {
    // The address keeps the form's values until the patient has signed in.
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
