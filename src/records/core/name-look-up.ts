import { texts } from '../../localization';
import type { OperationName } from '../../shell/requests/operations';
import type { Services } from '../../shell/services';
import type { OwnedKey } from '../../shell/storage/keys';

interface Kind<Found> {
  /** path of the request; the name to look up is added at its end */
  path: OperationName;
  /** key of the cache entry that lists all cached results */
  listKey: OwnedKey<{ version: string; list: string[] }>;
  /** beginning of the cache key of each result; the name that was looked up is added at its end */
  foundKey: OwnedKey<Found[]>;
  /** Returns the version of the service's catalogue. A new version makes all cached results invalid. */
  version(): string;
}

/** Looks up names in a catalogue of the service, and caches the results on the device. */
export class NameLookUp<Found extends object> {
  constructor(
    private readonly services: Pick<Services, 'requests' | 'storageService'>,
    private readonly kind: Kind<Found>,
  ) {}

  /** Resolves with the entries of the catalogue that match a name. Rejects with a `RequestError` if the request fails.
   *  The next call then tries again. */
  async find(name: string): Promise<Found[]> {
    const { requests, storageService } = this.services;
    const { foundKey, listKey, path } = this.kind;
    const part = encodeURIComponent(name);
    const stored = storageService.own(foundKey, part);
    const known = this.#isCurrent() && stored.read();
    if (known) return known;
    const found = await requests.getJSON<Found[]>(`${path}/${part}`);
    const version = this.#version;
    const list = this.#isCurrent() ? (storageService.own(listKey).read()?.list ?? []) : this.#clear();
    const key = foundKey.name + part;
    storageService.own(listKey).write({ version, list: [...list.filter((other) => other !== key), key] });
    stored.write(found);
    return found;
  }

  /** Returns the version of the catalogue together with the user's language, because cached results contain names in
   *  that language. */
  get #version(): string {
    return `${this.kind.version()} ${texts._language}`;
  }

  #isCurrent(): boolean {
    return this.services.storageService.own(this.kind.listKey).read()?.version === this.#version;
  }

  #clear(): string[] {
    const { storageService } = this.services;
    const { foundKey, listKey } = this.kind;
    for (const key of storageService.own(listKey).read()?.list ?? [])
      storageService.own(foundKey, key.slice(foundKey.name.length)).remove();
    return [];
  }
}
