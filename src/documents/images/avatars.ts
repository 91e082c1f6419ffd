import type { Address } from '../../shell/requests/operations';
import { offlineError } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import { KeptPictures } from './kept-pictures';

/** Returns whether the picture with this id always stays the same. That is true for uploaded pictures, because each
 *  upload gets a new id. Their ids contain a hyphen. */
const isLasting = (id: string): boolean => id.indexOf('-') > 0;

/** Cache for pictures of people. Each picture is requested once: after a failure it stays missing until the page is
 *  reloaded. */
export class Avatars {
  readonly #kept: KeptPictures;
  readonly #ofPage = new Map<string, string>();
  readonly #requests = new Map<string, Promise<string>>();

  constructor(
    private readonly services: Pick<
      Services,
      'activeProfileService' | 'cacheService' | 'reports' | 'requests' | 'site'
    >,
    private readonly fetchFile: (url: Address) => Promise<string>,
  ) {
    this.#kept = new KeptPictures(services, 'avatars');
  }

  held(id: string): string | null {
    return this.#kept.held(id) || (this.#ofPage.get(id) ?? null);
  }

  async load(id: string): Promise<string> {
    const kept = await this.#kept.find(id);
    if (kept) return kept;
    // Without a connection, no request is sent. It would fail, and a failed request stays in `#requests` and is never
    // repeated. So the picture would be missing even after the connection is back, until the page is reloaded.
    if (!this.services.site.isOnLine()) throw offlineError();
    const dataUri = await this.request(this.services.requests.apiUrl(`avatar/${encodeURIComponent(id)}`));
    if (isLasting(id)) this.#kept.add(id, dataUri);
    else this.#ofPage.set(id, dataUri);
    return dataUri;
  }

  /** Resolves with the picture at a URL. Calls for the same URL share one request. */
  request(url: Address): Promise<string> {
    const running = this.#requests.get(url);
    if (running) return running;
    const request = this.fetchFile(url).then((dataUri) => {
      this.#requests.delete(url);
      return dataUri;
    });
    this.#requests.set(url, request);
    return request;
  }
}
