import { accountOf, giveAccount, type Identified, identifiedBy, patientToTakeOver, type TakeOver } from '../accounts';
import { joinFamily } from '../family/invitations';
import { Refusal } from '../http/refusal';
import { signIn } from '../http/visitor';
import { userData } from '../user-data';
import type { World } from '../world';
import type { Feature } from '.';

interface Exchange {
  Querystring: TakeOver;
  Body: { idtoken: string; familyInvitationCode?: string };
}

type Identify = (token: string, world: World) => Identified | undefined;

const providers: Record<string, Identify> = {
  amazon(token, { identity }) {
    const user = identity.userOfToken(token);
    return user && { provider: 'amazon', subject: user.sub, email: user.attributes.email!.toLowerCase() };
  },
  google: (token) => identifiedBy('google', token),
  apple: (token) => identifiedBy('apple', token),
  fbNew: (token) => identifiedBy('facebook', JSON.parse(token)),
};

/** Routes that exchange the token of a sign-in for a session. */
export const signInRoutes: Feature = (app, world) => {
  for (const [name, identify] of Object.entries(providers))
    app.post<Exchange>(`/auth/${name}`, ({ query, body }, reply) => {
      const person = identify(body.idtoken, world);
      if (!person) throw new Refusal(400, 'This sign-in has expired. Please sign in again.');
      const known = accountOf(world, person);
      const other = known ? undefined : world.withEmail(person.email);
      if (other && !other.isWaiting) {
        const { email, provider } = other;
        return reply.code(409).send({ foundExistingAccount: { email, provider } });
      }
      const taken = known ? undefined : patientToTakeOver(world, { resetAccountId: query.resetAccountId });
      if (taken) giveAccount(taken, person);
      const patient = known ?? taken;
      if (!patient) return { newRegistrationAccount: { realEmail: person.email, subId: person.subject } };
      signIn(reply, world, patient);
      joinFamily(world, body.familyInvitationCode ?? '', patient);
      const data = userData(patient, Boolean(taken));
      // `wasAnonymous` tells the device that this patient has used the application without an account until now. The
      // device then moves the patient's private key from the anonymous identity to that of the new account. This works
      // only once, so the flag is reset: otherwise, the next sign-in would try it again and fail.
      patient.wasAnonymous = false;
      return data;
    });
};
