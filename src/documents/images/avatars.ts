import type { Address } from '../../shell/requests/operations';
import { offlineError } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import { KeptPictures } from './kept-pictures';

/** People who have uploaded a picture have a hyphen inside their id. Others may get one any time. */
const isLasting = (id: string): boolean => id.indexOf('-') > 0;

/** Faces. Each is asked for once: one that failed stays missing until the page is loaded again. */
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
    // Whoever scrolls without a connection finds the faces later.
    if (!this.services.site.isOnLine()) throw offlineError();
    const dataUri = await this.request(this.services.requests.apiUrl(`avatar/${encodeURIComponent(id)}`));
    if (isLasting(id)) this.#kept.add(id, dataUri);
    else this.#ofPage.set(id, dataUri);
    return dataUri;
  }

  /** One request for each address at a time. */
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
