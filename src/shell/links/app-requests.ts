import type { AppLink } from '../../platform/native-shell';
import type { ShellServices } from '../services';
import { AppRequestReader } from './app-request-reader';

/** Opens what is asked for, and resolves when it is there: the start overlay may wait for it. `link` comes in the
 *  phone's application only. A failure is shown to the user. Those behind it wait when it answers true. */
type AppRequestHandler = (token: string, link?: AppLink) => unknown;

interface RequestOptions {
  /** It opens a place that the user shouldn't be taken away from: those behind it wait for the next start. */
  isAlone?: boolean;
  /** Reads, and ends, what the site hands to the page in place of the one cookie of other requests. */
  onWeb?(): AppRequest | undefined;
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

/** Requests that a link or the site hands to the application, each handled once by the feature that owns it. */
export class AppRequests {
  readonly #reader: AppRequestReader;
  readonly #requests: Registered[] = [];
  #work = Promise.resolve();

  constructor(private readonly services: Pick<ShellServices, 'dialogs' | 'page' | 'reports'>) {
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

  async #handle(): Promise<void> {
    for (const { name, handler, isAlone, onWeb } of this.#requests) {
      const request = onWeb && !this.services.page.isNativeShell ? onWeb() : this.take(name);
      if (!request) continue;
      try {
        const isLast = await handler(request.token, request.link);
        if (isLast === true || isAlone) return;
      } catch (error) {
        void this.services.dialogs.showMessage(error);
        return;
      }
    }
  }

  /** Ends a request, as one that belongs to another that is being handled. */
  take(name: string): AppRequest | undefined {
    if (this.services.page.isNativeShell) {
      const { eventData, tokenParam } = this.#reader.getAppLinkData(
        name.startsWith('/') ? name : `/app-request/${name}/`,
      );
      return eventData ? { token: tokenParam, link: eventData } : undefined;
    }
    const token = this.#reader.getAppRequest(name);
    return token ? { token } : undefined;
  }
}

/** Names without a place of their own come last, in the order in which they were registered. */
const placeOf = ({ name }: Registered): number => (ORDER.includes(name) ? ORDER.indexOf(name) : ORDER.length);
