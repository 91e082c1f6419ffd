import type { ApiPath } from '../../shell/requests/operations';
import { asOffline } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import { RawService } from '../../toolkit';
import type { LabCatalogItem } from '../model/lab-results';

declare module '../../shell/services' {
  interface Services {
    labCatalogue: LabCatalogue;
  }
}

type Needs = Pick<Services, 'activeProfileService' | 'cacheService' | 'requests' | 'user'>;

export function explain(error: unknown): never {
  throw asOffline(error);
}

const textOf = (markup: string): string => new DOMParser().parseFromString(markup, 'text/html').body.textContent.trim();

/** Catalogue of laboratory tests and panels. */
export class LabCatalogue extends RawService {
  /** Cache of tests and panels. The keys contain the person's id, because reference ranges may depend on the person. */
  readonly #items = new Map<string, Promise<LabCatalogItem>>();

  constructor(private readonly services: Needs) {
    super();
  }

  /** Resolves with a test, or with a panel and its tests. */
  fetchPanelItems(id: number): Promise<LabCatalogItem> {
    const key = `${this.services.activeProfileService.getId()} ${id}`;
    let item = this.#items.get(key);
    if (!item) {
      item = this.#read<LabCatalogItem>(`labPanels/${id}`);
      this.#items.set(key, item);
      item.catch(() => this.#items.delete(key));
    }
    return item;
  }

  /** Resolves with the most frequent tests and panels. They are read again only if the catalogue has a new version. If
   *  that fails, the cached list is used. */
  async fetchFavoritePanels(): Promise<LabCatalogItem[]> {
    const { cacheService, user } = this.services;
    const version = user.labPanelsVersion;
    const known = await cacheService.getFromCache<LabCatalogItem[]>('favoritePanels', true);
    if (known && (await cacheService.getFromCache('labPanelsVersion', true)) === version) return known;
    try {
      const items = await this.#read<LabCatalogItem[]>('favoritePanels');
      await cacheService.addToCache('favoritePanels', items);
      await cacheService.addToCache('labPanelsVersion', version);
      return items;
    } catch (error) {
      if (known) return known;
      throw error;
    }
  }

  /** Resolves with explanations of a test that are written for patients. */
  async fetchRefsInfo(refs: unknown[]): Promise<string[]> {
    if (!refs.length) return [];
    const path: ApiPath = `labPanelReference/${encodeURIComponent(JSON.stringify(refs))}`;
    const answer = await this.#read<{ description: string }[] | null>(path);
    return (answer ?? []).map(({ description }) => textOf(description)).filter(Boolean);
  }

  #read<Reply>(path: ApiPath): Promise<Reply> {
    return this.services.requests.getJSON<Reply>(path).catch(explain);
  }
}
