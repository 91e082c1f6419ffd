import type { FastifyReply } from 'fastify';
import { accountOf, identifiedBy } from '../accounts';
import { languageOf } from '../http/languages';
import { Refusal } from '../http/refusal';
import { signIn } from '../http/visitor';
import { newKeyPair } from '../keys';
import { choosePage } from '../providers/pages';
import { nameOf, tokenOf } from '../providers/people';
import { sendPage } from '../site/document';
import { handOverPage } from '../site/hand-over';
import { userData } from '../user-data';
import { newId } from '../world';
import type { Feature } from '.';

/** Sign-in with the link of a partner. The token in the link works once. */
export const partnerSignIn: Feature = (app, world) => {
  const open = (reply: FastifyReply, token: string, provider: string) => {
    const link = world.partnerLinks.get(token);
    if (!link) return;
    world.partnerLinks.delete(token);
    const { patient, securityKey } = link;
    const sessionCookie = signIn(reply, world, patient);
    return {
      ...userData(patient),
      securityKey,
      sessionCookie,
      ordavioProviderInfo: { provider, userEmail: patient.email },
    };
  };

  app.post<{ Body: { auth_token: string } }>('/api/v1/loginSAMLUser', ({ body }, reply) => {
    const data = open(reply, body.auth_token, 'nobrix');
    if (!data) throw new Refusal(400, 'This link has been used already.');
    return data;
  });
  // Stands in for the partner's own site: people sign in there and return to the application.
  app.get<{ Querystring: { email?: string } }>('/providers/nobrix', (request, reply) => {
    const email = request.query.email?.trim().toLowerCase();
    if (!email) return sendPage(reply, choosePage(world, 'nobrix', {}, languageOf(request)));
    const patient = accountOf(world, identifiedBy('nobrix', tokenOf('nobrix', email)));
    if (!patient) {
      const loginInfo = { profileData: nameOf(email) };
      const registration = { newRegistrationAccount: { realEmail: email }, isNewUser: true, loginInfo };
      return reply.redirect(`/app-request/new-registration/${encodeURIComponent(JSON.stringify(registration))}`);
    }
    const keys = newKeyPair();
    patient.publicKey = keys.publicKey;
    const session = signIn(reply, world, patient);
    return sendPage(reply, handOverPage(patient, session, { id: newId(), vemoraUserId: patient.id, ...keys }, '/'));
  });
  // Signs in a patient who has just registered through the partner. No token is needed, because the registration has
  // already opened a session.
  app.post('/auth/nobrix', ({ visitor }, reply) => {
    if (visitor?.provider !== 'nobrix') throw new Refusal(400, 'Please sign in on the site of the partner.');
    signIn(reply, world, visitor);
    const keys = newKeyPair();
    visitor.publicKey = keys.publicKey;
    const data = userData(visitor);
    const deliveredPrivateKey = { id: newId(), vemoraUserId: visitor.id, ...keys };
    return { ...data, loginInfo: { ...data.loginInfo, deliveredPrivateKey } };
  });
  // An account that isn't linked yet is no error: the application offers to link it after the sign-in.
  app.post<{ Body: { ordavio: string } }>('/api/v1/loginOrdavioApp', ({ body }, reply) => {
    return open(reply, body.ordavio, 'ordavio') ?? { site: 'ordavio', link: body.ordavio };
  });
  app.get('/api/v1/checkUseOrdavioCompatible', ({ patient }) => ({
    userId: patient.id,
    profileData: userData(patient).loginInfo.profileData,
  }));
};
