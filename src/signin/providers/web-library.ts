import { SignInError } from '../sign-in-error';

/** Time-out in milliseconds for loading a provider's script. */
const PATIENCE = 10_000;

interface Library<Api> {
  address(): string;
  /** returns the API that the script has put on the page, if it is there */
  find(): Api | undefined;
  /** initialises the API; called once */
  setUp(api: Api): unknown;
}

/** Loads a provider's script. Call `load` before the user presses the provider's button. If the script were loaded only
 *  after the press, the provider's sign-in window would open too late, and browsers would block it. */
export class WebLibrary<Api> {
  #loading?: Promise<Api>;

  constructor(private readonly library: Library<Api>) {}

  /** Loads the script once. After a failure, the next call tries again. */
  load(): Promise<Api> {
    this.#loading ??= this.#load().catch((error) => {
      this.#loading = undefined;
      throw error;
    });
    return this.#loading;
  }

  async #load(): Promise<Api> {
    const { address, find, setUp } = this.library;
    // A clinic's script may already have loaded the library.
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
