import { stored } from '../storage/keys';

export function describe(error: unknown): string {
  const stack = (error as Partial<Error> | undefined)?.stack;
  return stack ? `${error}, Error stack: ${stack}` : String(error);
}

/** Marks in the place of a shorter one would show what it is. */
const SHORTEST_SECRET = 6;

/** All begin with the same letters: those of an opening brace. */
const SIGN_IN_TOKEN = /\beyJ[\w-]+\.[\w.-]+/g;

/** Players and downloads send no headers: the private key is in their addresses, and may look different there. */
const KEY_ADDRESS = /\b(audioFile|videoClipFile|downloadFile)\/[^\s"')]+/g;

const HEX = /[\da-f]+/gi;

/** As long as a private key. Public ones are longer, and ids shorter. */
const isPrivateKey = ({ length }: string) => length >= 48 && length <= 64;

/** Errors of outside code can quote the request that failed. `secrets` are those that only this page knows of. */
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
