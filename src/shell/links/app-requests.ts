import type { AppLink } from '../../platform/native-shell';
import { MissingFileError } from '../helpers/missing-file';
import { isSignedOut, mayWorkLater } from '../requests/request-error';
import type { ShellServices } from '../services';
import { ownedKeys } from '../storage/keys';
import type { StoredValue } from '../storage/stored-value';
import { AppRequestReader } from './app-request-reader';

/** Opens what is asked for, and resolves when it is there: the start overlay may wait for it. `link` comes in the
 *  phone's application only. It rejects with what the user may read. Those behind it wait when it answers true. */
type AppRequestHandler = (token: string, link?: AppLink) => unknown;

interface RequestOptions {
  /** It opens a place that the user shouldn't be taken away from: those behind it wait for the next start. */
  isAlone?: boolean;
  /** Takes what the site hands to the page in place of the one cookie of other requests. */
  onWeb?(): AppRequest | undefined;
}

export interface AppRequest {
  token: string;
  link?: AppLink;
  /** how often it couldn't be opened */
  failures?: number;
}

/** Several can come at a time. Those that name a place go before those that only tell how the user came. */
const ORDER = [
  'protocol',
  'form-id',
  'form-type',
  'auth',
  'payment-result',
  'accept-invite',
  'open-unread-messages',
  '/viewdoctor/',
  '/confirm/',
  'join-group',
  'code-connect',
  'add-voucher',
  'open-share',
  'new-case',
];

interface Registered extends RequestOptions {
  name: string;
  handler: AppRequestHandler;
}

/** What never opens must not come back for ever. */
const MOST_FAILURES = 5;

/** Requests that a link or the site hands to the application, each handled by the feature that owns it. One belongs to whoever
 *  is signed in when it comes, and lasts until it was opened, also over a reload of the page. */
export class AppRequests {
  readonly #reader: AppRequestReader;
  readonly #requests: Registered[] = [];
  #work = Promise.resolve();

  constructor(
    private readonly services: Pick<ShellServices, 'app' | 'dialogs' | 'page' | 'reports' | 'site' | 'storageService'>,
  ) {
    this.#reader = new AppRequestReader(services);
  }

  /** A name that begins with "/" is the path of another link of the site. Such a link opens the phone's application; a
   *  page learns of it by `onWeb`. */
  register(name: string, handler: AppRequestHandler, options: RequestOptions = {}): void {
    this.#requests.push({ ...options, name, handler });
    this.#requests.sort((one, other) => placeOf(one) - placeOf(other));
  }

  /** Resolves when all that waited has been handled. What nobody here registered stays, as for the sign-in page. */
  handleWaiting(): Promise<void> {
    this.#work = this.#work.then(() => this.#handle());
    return this.#work;
  }

  async #handle(isSecondTry = false): Promise<void> {
    this.#takeOver();
    for (const { handler, isAlone, name } of this.#requests) {
      const waiting = this.#waiting(name);
      const request = waiting.read();
      if (!request) continue;
      try {
        const isLast = await this.#open(handler, request);
        waiting.remove();
        if (isLast === true || isAlone) return;
      } catch (error) {
        const isOnLine = this.services.site.isOnLine();
        const failures = (request.failures ?? 0) + Number(isOnLine);
        const isPassing = error instanceof MissingFileError || mayWorkLater(error) || isSignedOut(error);
        const canWait = !isOnLine || (isPassing && failures < MOST_FAILURES);
        if (canWait) waiting.write({ ...request, failures });
        else waiting.remove();
        void this.services.dialogs.showMessage(error)?.then(() => {
          // "Please try again." After that it is up to the next start.
          if (canWait && isOnLine && !isSecondTry) this.#work = this.#work.then(() => this.#handle(true));
        });
        return;
      }
    }
  }

  /** What a link asks for is there with the file of its last screen. */
  async #open(handler: AppRequestHandler, { link, token }: AppRequest): Promise<unknown> {
    const { viewEngine } = this.services.app;
    let failure: unknown;
    const unbind = viewEngine.bind('loadFailed', ({ view }) => {
      failure = view.failure;
    });
    try {
      const answer = await handler(token, link);
      await viewEngine.current?.load();
      if (failure) throw failure;
      return answer;
    } finally {
      unbind();
    }
  }

  /** From here on they are this user's: nobody else who signs in here finds them. */
  #takeOver(): void {
    const { isNativeShell } = this.services.page;
    for (const { name, onWeb } of this.#requests) {
      const request = onWeb && !isNativeShell ? onWeb() : this.#take(name);
      if (request) this.#waiting(name).write(request);
    }
  }

  #take(name: string): AppRequest | undefined {
    if (this.services.page.isNativeShell) {
      const { eventData, tokenParam } = this.#reader.getAppLinkData(
        name.startsWith('/') ? name : `/app-request/${name}/`,
      );
      return eventData ? { token: tokenParam, link: eventData } : undefined;
    }
    const token = this.#reader.getAppRequest(name);
    return token ? { token } : undefined;
  }

  /** For one that belongs to another that is being handled. */
  end(name: string): void {
    this.#waiting(name).remove();
  }

  #waiting(name: string): StoredValue<AppRequest> {
    return this.services.storageService.own(ownedKeys.openedLink, name);
  }
}

/** Names without a place of their own come last, in the order in which they were registered. */
const placeOf = ({ name }: Registered): number => (ORDER.includes(name) ? ORDER.indexOf(name) : ORDER.length);
