import { untilAtRest } from '../../shell/helpers/later';
import type { Services } from '../../shell/services';

/** Largest total size of the stored pictures, in characters. An edition can be set to store them in the browser's local
 *  storage, which has room for only about five million characters. The pictures mustn't fill it, because texts that the
 *  user has written and that aren't sent yet are stored there as well. */
const MOST_KEPT = 1_500_000;
const WRITE_DELAY = 500;

/** Cache of small pictures, as data URLs by id. They are stored on the device for the next visit. */
export class KeptPictures {
  readonly #pictures = new Map<string, string>();
  #reading?: Promise<void>;
  #timer?: ReturnType<typeof setTimeout>;

  constructor(
    private readonly services: Pick<Services, 'activeProfileService' | 'cacheService' | 'reports'>,
    private readonly key: string,
  ) {}

  /** Returns a picture if it is in memory already. */
  held(id: string): string | undefined {
    return this.#pictures.get(id);
  }

  async find(id: string): Promise<string | undefined> {
    await this.#read();
    return this.held(id);
  }

  add(id: string, dataUri: string): void {
    this.#pictures.set(id, dataUri);
    this.#writeSoon();
  }

  async keepOnly(isWanted: (id: string) => boolean): Promise<void> {
    await this.#read();
    const unwanted = [...this.#pictures.keys()].filter((id) => !isWanted(id));
    for (const id of unwanted) this.#pictures.delete(id);
    if (unwanted.length) this.#writeSoon();
  }

  /** Reads the stored pictures once. While another family member is shown, `cacheService` finds nothing, so the read is
   *  left to a later call. */
  async #read(): Promise<void> {
    if (!this.services.activeProfileService.isMainProfileActive()) return;
    this.#reading ??= this.services.cacheService.getFromCache<Record<string, string>>(this.key, true).then((kept) => {
      for (const [id, dataUri] of Object.entries(kept ?? {}))
        if (!this.#pictures.has(id)) this.#pictures.set(id, dataUri);
    });
    await this.#reading;
  }

  /** Delays the write (throttle), because a list adds many pictures within a short time. */
  #writeSoon(): void {
    this.#timer ??= setTimeout(() => {
      this.#write().catch((error) => this.services.reports.trackError(error));
    }, WRITE_DELAY);
  }

  /** Writes the newest pictures. This takes long enough to disturb scrolling, so it waits until nothing moves on the
   *  page. */
  async #write(): Promise<void> {
    await untilAtRest();
    this.#timer = undefined;
    await this.#read();
    await this.services.cacheService.addToCache(this.key, Object.fromEntries(this.#newest()));
  }

  #newest(): [string, string][] {
    let room = MOST_KEPT;
    const newestFirst = [...this.#pictures].reverse();
    const count = newestFirst.findIndex(([, { length }]) => {
      room -= length;
      return room < 0;
    });
    return newestFirst.slice(0, count < 0 ? undefined : count).reverse();
  }
}
