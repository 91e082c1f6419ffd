/*
 * Trades a provider's token for a session with one POST request: the token travels in the form,
 * and the language, time zone and any anonymous user travel in the query. Refusals become
 * different kinds of errors, so that callers can show a text or open an existing account. Local
 * data changes only after a reply with status 200 for an existing account.
 */
import type { ProviderToken } from '../../platform/identity/key-record-service';
import { parseJson } from '../../shell/storage/stored-value';
import { getCurrentParams } from '../page-address';
import { readExchange, replyError } from '../server/sign-in-server';
import type { SignInServices } from '../services';
import { type ExistingAccount, ExistingAccountError, ServerTextError } from '../sign-in-error';
import { storedHere } from '../stored-keys';
import type { NewIdentity, ProviderName, SignInData, SignInResult } from '../user-data';
import { forgetReplacedAccount } from './forget-ended-account';

type Needs = Pick<SignInServices, 'accounts' | 'handOver' | 'languageService' | 'reports' | 'server' | 'visitor'>;

/** Names that some providers have in the service's paths. All other providers have the same name there as in this
 *  code. */
const PATHS: Record<string, string> = { facebook: 'fbNew' };

/**
 * Turns `{ accessToken: 't' }` into `t`; a string or null stays as it is. The second check is
 * needed because `typeof null` is also `object`.
 */
const plainToken = (token: ProviderToken | null) => (typeof token === 'object' && token ? token.accessToken : token);

/** Exchanges a provider's token for a session and the user data. If the provider's user has no account here, nothing is
 *  stored. */
export async function sendToken(
  token: ProviderToken | null,
  provider: ProviderName,
  services: Needs,
): Promise<SignInResult<SignInData | NewIdentity>> {
  const answer = await services.server.exchange(`/auth/${PATHS[provider] ?? provider}?${loginQuery(services)}`, {
    method: 'POST',
    body: loginForm(token, services),
  });
  const { status } = answer.response;
  if (status === 400) throw new ServerTextError(answer.text);
  // A 409 that names no existing account falls through to the general error below.
  const other = status === 409 ? parseJson<{ foundExistingAccount?: ExistingAccount }>(answer.text) : undefined;
  if (other?.foundExistingAccount) throw new ExistingAccountError(other.foundExistingAccount);
  if (status !== 200) throw replyError(answer, 'sendToken');

  const { data: vemoData, session } = readExchange<SignInData | NewIdentity>(answer, 'sendToken');
  if (!vemoData.newRegistrationAccount) {
    // Awaited before anything is stored, so if this fails, the new session isn't stored either.
    await forgetReplacedAccount(vemoData, services);
    services.handOver.storeLoginVemoData(vemoData, provider, session);
    const invitation = services.visitor.getFamilyInvitationData();
    if (invitation) storedHere.usedInvitation.write(invitation.code);
  }
  return { provider, token: plainToken(token), vemoData };
}

/** Returns the minutes by which the device's time zone is behind UTC. */
export const timeZoneOffset = () => new Date().getTimezoneOffset();

/**
 * `URLSearchParams` encodes the values, so a password such as `p&q` stays in one piece.
 */
export function loginQuery({ languageService, visitor }: Pick<Needs, 'languageService' | 'visitor'>): string {
  const anonymous = visitor.anonymousUser;
  const query = new URLSearchParams({ language: languageService.userLanguage, tzOffset: String(timeZoneOffset()) });
  if (anonymous) {
    query.set('anonymousUser', anonymous.id);
    query.set('pass', anonymous.anonymousPass);
  }
  const resetAccountId = visitor.getResetAccountId();
  if (resetAccountId) query.set('resetAccountId', resetAccountId);
  return query.toString();
}

/**
 * Optional fields are left out entirely when they have no value. A null token is sent as an empty
 * `idtoken`, and a token object as JSON.
 */
function loginForm(token: ProviderToken | null, { visitor }: Needs): URLSearchParams {
  const { creationDataId } = getCurrentParams();
  const invitationCode = visitor.getFamilyInvitationData()?.code;
  return new URLSearchParams({
    idtoken: typeof token === 'object' && token ? JSON.stringify(token) : (token ?? ''),
    authenticateOnly: '1',
    ...(creationDataId && { creationDataId: String(creationDataId) }),
    ...(invitationCode && { familyInvitationCode: invitationCode }),
  });
}
