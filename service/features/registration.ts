import { randomInt } from 'node:crypto';
import type { FastifyRequest } from 'fastify';
import {
  type Essentials,
  giveAccount,
  identifiedBy,
  isActivated,
  newSettings,
  type ProviderToken,
  patientToTakeOver,
  saveEssentials,
  type TakeOver,
} from '../accounts';
import { inLanguage, text } from '../demo/texts';
import { languageOf, pageLanguage } from '../http/languages';
import { Refusal } from '../http/refusal';
import { siteAddress } from '../http/site-address';
import { signIn } from '../http/visitor';
import { ServiceError } from '../identity/service-error';
import { Patient, type Provider, type World } from '../world';
import type { Feature } from '.';

interface Registration extends Essentials {
  account: {
    email: string;
    password?: string;
    provider: Provider;
    /** token of a provider such as Google. Partners send no token, but `subId`: the id by which they know the
     *  person. */
    token?: ProviderToken | null;
    subId?: string;
    extraAccountData?: TakeOver;
  };
  language?: string;
  requestAccessToken?: boolean;
}

interface EmailQuestion {
  email: string;
  'options[isActivating]'?: string;
}

interface CodeRequest {
  email: string;
  otherCodeData?: { isActivation?: boolean };
}

const EMAIL_IN_USE = text(
  'There is already an account with this e-mail address.',
  'Es gibt bereits ein Konto mit dieser E-Mail-Adresse.',
  'Вече има акаунт с този имейл адрес.',
);

const ACTIVATED = text(
  'This profile has been activated already. Please sign in.',
  'Dieses Profil ist bereits aktiviert. Bitte melden Sie sich an.',
  'Този профил вече е активиран. Моля, влезте.',
);

const MOST_TRIES = 5;

const say = (request: FastifyRequest, message: typeof EMAIL_IN_USE) => inLanguage(message, languageOf(request));

/** Creates an account at the identity service and returns its id. Only the identity service checks and stores the
 *  password. */
function createLogin({ identity }: World, email: string, password: string): string {
  if (!email) throw new Refusal(400, 'An account with a password needs an e-mail address.');
  try {
    const { sub } = identity.createUser({ email, password });
    identity.confirm(email);
    return sub;
  } catch (error) {
    throw error instanceof ServiceError ? new Refusal(400, error.message) : error;
  }
}

/** Returns the person's id at the sign-in provider. Creates a login for people who use a password. */
function subjectOf(world: World, { provider, password = '', token, subId }: Registration['account'], email: string) {
  if (!provider) throw new Refusal(400, 'An account needs a way to sign in.');
  if (provider === 'amazon') return createLogin(world, email, password);
  return token ? identifiedBy(provider, token).subject : (subId ?? email);
}

/** Routes for registration, from checking the e-mail address to creating the account. */
export const registration: Feature = (app, world) => {
  app.post<{ Body: EmailQuestion }>('/api/v1/checkAmazonAccount', ({ body }) => {
    const account = world.withEmail(body.email);
    const isByPassword = account?.provider === 'amazon';
    const isActivating = Boolean(body['options[isActivating]']);
    return {
      // Usually, `found` means an account with a password. When somebody activates a profile, accounts of other
      // providers count as well.
      found: Boolean(account && (isByPassword || isActivating) && !account.isWaiting),
      ...(account && !isByPassword && { foundExistingAccount: { email: account.email, provider: account.provider } }),
      tempAccount: account?.isWaiting ?? false,
      // People who activate a profile have received its link by mail. So they needn't verify their address with a code.
      requiresEmailVerification: !account && !isActivating,
    };
  });
  app.post<{ Body: { email: string } }>('/api/v1/checkSAMLAccount', ({ body }) => ({
    found: Boolean(world.withEmail(body.email)),
  }));

  app.post<{ Body: CodeRequest }>('/api/v1/sendCode', (request) => {
    const { email, otherCodeData = {} } = request.body;
    const code = String(randomInt(1e5, 1e6));
    world.emailCodes.set(email.toLowerCase(), { email, code, tries: 0, otherCodeData });
    console.log(`Code for ${email}: ${code}, or open ${siteAddress(request)}/email-verified/${code}`);
    return {};
  });
  app.post<{ Body: { email: string; code: string } }>('/api/v1/verifyCode', ({ body }, reply) => {
    const sent = world.emailCodes.get(body.email.toLowerCase());
    const fail = (code: string) => reply.code(400).send({ code });
    if (!sent) return fail('CodeMismatchException');
    if (sent.tries >= MOST_TRIES) return fail('MaxRetriesException');
    if (sent.code === body.code.trim()) return {};
    sent.tries += 1;
    return fail('CodeMismatchException');
  });
  app.get<{ Params: { code: string } }>('/api/v1/getEmailByVerificationCode/:code', ({ params }) => {
    return world.emailOfCode(params.code) ?? {};
  });

  app.post<{ Body: Registration }>('/api/v1/registerNewProfile', (request, reply) => {
    const { account, language, requestAccessToken, ...essentials } = request.body;
    const email = account.email.trim().toLowerCase();
    const { extraAccountData = {} } = account;
    const taken = patientToTakeOver(world, extraAccountData);
    const owner = world.withEmail(email);
    if (owner && owner !== taken) throw new Refusal(409, say(request, EMAIL_IN_USE));
    // An activation link works only once. A second account wouldn't get the prepared profile, because the first account
    // has it.
    if (isActivated(world, extraAccountData)) throw new Refusal(400, say(request, ACTIVATED));

    const patient = taken ?? new Patient();
    giveAccount(patient, { provider: account.provider, email, subject: subjectOf(world, account, email) });
    patient.language = pageLanguage(language) ?? languageOf(request);
    patient.customData = { ...newSettings(), ...patient.customData };
    saveEssentials(patient, essentials);
    world.add(patient);
    world.emailCodes.delete(email);
    if (account.provider === 'nobrix') signIn(reply, world, patient);
    return requestAccessToken ? { token: { accessToken: world.signIn(patient) } } : {};
  });
};
