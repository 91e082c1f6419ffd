import type { AppLink } from '../../platform/native-shell';
import { MissingFileError } from '../helpers/missing-file';
import { isSignedOut, mayWorkLater } from '../requests/request-error';
import type { ShellServices } from '../services';
import { ownedKeys } from '../storage/keys';
import type { StoredValue } from '../storage/stored-value';
import { AppRequestReader } from './app-request-reader';

/** Opens the requested view, and resolves when it is open. If it resolves with true, no further request may replace
 *  this view until `handleWaiting` is called again. */
type AppRequestHandler = (token: string, link?: AppLink) => unknown;

interface RequestOptions {
  /** True if no further request may replace the view that this request opens. The further requests then wait until
   *  `handleWaiting` is called again. */
  isAlone?: boolean;
  /** Reads the request if the application runs in a browser. Without this function, a cookie is read. */
  onWeb?(): AppRequest | undefined;
}

export interface AppRequest {
  token: string;
  link?: AppLink;
  /** number of failed attempts to handle the request */
  failures?: number;
}

/** Order in which several requests are handled. Requests that name what to open come before those that only tell where
 *  the user came from. */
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

/** number of failures after which a request is given up */
const MOST_FAILURES = 5;

/** Opens what a link or the site asks for. Each request is stored until its view is open. */
export class AppRequests {
  readonly #reader: AppRequestReader;
  readonly #requests: Registered[] = [];
  #work = Promise.resolve();

  constructor(
    private readonly services: Pick<ShellServices, 'app' | 'dialogs' | 'page' | 'reports' | 'site' | 'storageService'>,
  ) {
    this.#reader = new AppRequestReader(services);
  }

  /** Registers the handler of a request. A name that begins with "/" is the path of a link that opens the phone's
   *  application. */
  register(name: string, handler: AppRequestHandler, options: RequestOptions = {}): void {
    this.#requests.push({ ...options, name, handler });
    this.#requests.sort((one, other) => placeOf(one) - placeOf(other));
  }

  /** Handles the stored requests in order. After a failure or an `isAlone` request, the rest wait for the next call. */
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
          // The message asks the user to try again, so closing it repeats the request once.
          if (canWait && isOnLine && !isSecondTry) this.#work = this.#work.then(() => this.#handle(true));
        });
        return;
      }
    }
  }

  /** Calls a handler, which may open one or more screens. Then waits until the code of the screen that is now open has
   *  been loaded. Rejects if the code of any of these screens couldn't be loaded. */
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

  /** Stores new requests for the present user. Other users who sign in on this device don't get them. */
  #takeOver(): void {
    const { isNativeShell } = this.services.page;
    // `#take` deletes a request from the place where it was stored, so that nobody else can read it. So this takes only
    // the requests for which a feature has registered a handler in `#requests`. The others stay, because the sign-in
    // page may need them.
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

  /** Removes a request that was handled together with another one. */
  end(name: string): void {
    this.#waiting(name).remove();
  }

  #waiting(name: string): StoredValue<AppRequest> {
    return this.services.storageService.own(ownedKeys.openedLink, name);
  }
}

/** Returns the position of a request in `ORDER`. Requests that aren't listed there come last, in the order of their
 *  registration. */
const placeOf = ({ name }: Registered): number => (ORDER.includes(name) ? ORDER.indexOf(name) : ORDER.length);
