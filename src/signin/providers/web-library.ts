import { SignInError } from '../sign-in-error';

/** Longer nobody waits for somebody else's script. */
const PATIENCE = 10_000;

interface Library<Api> {
  address(): string;
  /** what the script puts on the page */
  find(): Api | undefined;
  /** Makes it ready for use, once. */
  setUp(api: Api): unknown;
}

/** The script of a provider. Browsers let a press open a window only for a moment, so it should be there before. */
export class WebLibrary<Api> {
  #loading?: Promise<Api>;

  constructor(private readonly library: Library<Api>) {}

  /** The next call after a failure tries again. */
  load(): Promise<Api> {
    this.#loading ??= this.#load().catch((error) => {
      this.#loading = undefined;
      throw error;
    });
    return this.#loading;
  }

  async #load(): Promise<Api> {
    const { address, find, setUp } = this.library;
    // An edition may have brought it.
    if (!find()) await addScript(address());
    const api = find();
    if (!api) throw new Error(`Nothing usable came from ${address()}`);
    await setUp(api);
    return api;
  }
}

async function addScript(src: string): Promise<void> {
  const script = Object.assign(document.createElement('script'), { src });
  const hasCome = await new Promise<boolean>((resolve) => {
    setTimeout(() => resolve(false), PATIENCE);
    script.onerror = () => resolve(false);
    script.onload = () => resolve(true);
    document.head.append(script);
  });
  if (hasCome) return;
  script.remove();
  throw navigator.onLine ? new Error(`No script came from ${src}`) : new SignInError('NetworkingError');
}
