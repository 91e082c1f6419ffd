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

/** Errors of outside code can quote the request that failed. */
export function withoutSecrets(text: string, secrets: (string | null | undefined)[]): string {
  const withoutQueries = text
    .replace(/(https?:\/\/[^\s?"']+)\?[^\s"')]*/g, '$1')
    .replace(KEY_ADDRESS, '$1/***')
    .replace(SIGN_IN_TOKEN, '***');
  return secrets
    .filter((secret) => secret && secret.length >= SHORTEST_SECRET)
    .reduce<string>((rest, secret) => rest.replaceAll(secret!, '***'), withoutQueries);
}
