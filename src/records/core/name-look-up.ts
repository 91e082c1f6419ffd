import { texts } from '../../localization';
import type { OperationName } from '../../shell/requests/operations';
import type { Services } from '../../shell/services';
import type { OwnedKey } from '../../shell/storage/keys';

interface Kind<Found> {
  /** of the request, before the name */
  path: OperationName;
  /** the names that were looked up, and with which version of what the service knows, in which language */
  listKey: OwnedKey<{ version: string; list: string[] }>;
  /** what was found; the name follows */
  foundKey: OwnedKey<Found[]>;
  /** A new one makes all that is kept on the device worthless. */
  version(): string;
}

/** Asks what the service knows of a name, and keeps it on the device. */
export class NameLookUp<Found extends object> {
  constructor(
    private readonly services: Pick<Services, 'requests' | 'storageService'>,
    private readonly kind: Kind<Found>,
  ) {}

  /** Rejects with a `RequestError`; the next call asks again. */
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

  /** What is found has names in the user's language, which records then keep. */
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
