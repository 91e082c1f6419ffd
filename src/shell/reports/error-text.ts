import { stored } from '../storage/keys';

export function describe(error: unknown): string {
  const stack = (error as Partial<Error> | undefined)?.stack;
  return stack ? `${error}, Error stack: ${stack}` : String(error);
}

/** Minimum length of a secret that is replaced, because shorter ones also occur inside ordinary words. */
const SHORTEST_SECRET = 6;

/** Sign-in tokens. They begin with a JSON object in base64, and so with "eyJ". */
const SIGN_IN_TOKEN = /\beyJ[\w-]+\.[\w.-]+/g;

/** Addresses of recordings, videos and downloads. They contain the private key, because a media player can't send it in
 *  a header. The key may be URL-encoded. */
const KEY_ADDRESS = /\b(audioFile|videoClipFile|downloadFile)\/[^\s"')]+/g;

const HEX = /[\da-f]+/gi;

/** Returns whether a text has the length of a private key. Public keys are longer, and ids are shorter. */
const isPrivateKey = ({ length }: string) => length >= 48 && length <= 64;

/** Replaces secrets in a text, because errors of other libraries can quote the failed request. `secrets`: further
 *  secrets that only this page knows. */
export function withoutSecrets(text: string, secrets: Iterable<string> = []): string {
  const withoutQueries = text
    .replace(/(https?:\/\/[^\s?"']+)\?[^\s"')]*/g, '$1')
    .replace(KEY_ADDRESS, '$1/***')
    .replace(SIGN_IN_TOKEN, '***')
    .replace(HEX, (run) => (isPrivateKey(run) ? '***' : run));
  return [...storedSecrets(), ...secrets]
    .filter((secret) => secret && secret.length >= SHORTEST_SECRET)
    .reduce<string>((rest, secret) => rest.replaceAll(secret!, '***'), withoutQueries);
}

function storedSecrets(): (string | undefined)[] {
  const anonymousUser = stored.vemoCurrentUser.read() as { anonymousPass?: string } | undefined;
  return [stored.sessionCookie.read(), stored.specialSessionCookie.read(), anonymousUser?.anonymousPass];
}
