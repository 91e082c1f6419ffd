import type { AppLink } from '../../platform/native-shell';
import { MissingFileError } from '../helpers/missing-file';
import { isRefused, isSignedOut, RequestError } from '../requests/request-error';
import type { ShellServices } from '../services';
import { stored } from '../storage/keys';
import { AppRequestReader } from './app-request-reader';

/** Opens what is asked for, and resolves when it is there: the start overlay may wait for it. `link` comes in the
 *  phone's application only. It rejects with what the user may read. Those behind it wait when it answers true. */
type AppRequestHandler = (token: string, link?: AppLink) => unknown;

interface RequestOptions {
  /** It opens a place that the user shouldn't be taken away from: those behind it wait for the next start. */
  isAlone?: boolean;
  /** Reads what the site hands to the page in place of the one cookie of other requests, and ends it unless `keep` is true. */
  onWeb?(keep: boolean): AppRequest | undefined;
}

interface AppRequest {
  token: string;
  link?: AppLink;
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

/** The line was lost, the service is in trouble or the user has to sign in. */
function mayWorkLater(error: unknown): boolean {
  const isPassing = error instanceof MissingFileError || (error instanceof RequestError && !isRefused(error));
  if (!isPassing && !isSignedOut(error)) return false;
  const failures = (stored.linkFailures.read() ?? 0) + 1;
  stored.linkFailures.write(failures);
  return failures < MOST_FAILURES;
}

/** Requests that a link or the site hands to the application, each handled by the feature that owns it. One lasts until it was
 *  opened, also over a reload of the page. */
export class AppRequests {
  readonly #reader: AppRequestReader;
  readonly #requests: Registered[] = [];
  #work = Promise.resolve();

  constructor(private readonly services: Pick<ShellServices, 'app' | 'dialogs' | 'page' | 'reports' | 'site'>) {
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
    for (const registered of this.#requests) {
      const request = this.#read(registered, true);
      if (!request) continue;
      const end = () => {
        stored.linkFailures.remove();
        // The user may have opened another link meanwhile.
        if (JSON.stringify(this.#read(registered, true)) === JSON.stringify(request)) this.#read(registered, false);
      };
      try {
        const isLast = await this.#open(registered.handler, request);
        end();
        if (isLast === true || registered.isAlone) return;
      } catch (error) {
        const isOnLine = this.services.site.isOnLine();
        const canWait = !isOnLine || mayWorkLater(error);
        if (!canWait) end();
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

  #read({ name, onWeb }: Registered, keep: boolean): AppRequest | undefined {
    return onWeb && !this.services.page.isNativeShell ? onWeb(keep) : this.take(name, keep);
  }

  /** Ends a request, as one that belongs to another that is being handled. */
  take(name: string, keep = false): AppRequest | undefined {
    if (this.services.page.isNativeShell) {
      const { eventData, tokenParam } = this.#reader.getAppLinkData(
        name.startsWith('/') ? name : `/app-request/${name}/`,
        keep,
      );
      return eventData ? { token: tokenParam, link: eventData } : undefined;
    }
    const token = this.#reader.getAppRequest(name, keep);
    return token ? { token } : undefined;
  }
}

/** Names without a place of their own come last, in the order in which they were registered. */
const placeOf = ({ name }: Registered): number => (ORDER.includes(name) ? ORDER.indexOf(name) : ORDER.length);
