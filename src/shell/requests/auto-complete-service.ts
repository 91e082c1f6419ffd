import { texts } from '../../localization';
import type { ShellServices } from '../services';
import type { Address } from './operations';

interface SearchOptions {
  value: string;
  /** the whole list that is being typed */
  fullValue?: string;
  /** number of the part being typed, from 0 */
  index?: number;
  separator?: string;
}

/** Suggests names while the user types, for the whole page one request at a time. */
export class AutoCompleteService {
  #request?: AbortController;

  constructor(private readonly services: Pick<ShellServices, 'requests' | 'site'>) {}

  /** Finds the part of a separated list that holds the caret. */
  getSearchOptions(text: string, caret: number, separator?: string): SearchOptions {
    if (!separator) return { value: text };
    const mark = separator.trim();
    const index = text.slice(0, caret).split(mark).length - 1;
    return { value: text.split(mark)[index]!.trim(), fullValue: text, index, separator };
  }

  /** Ends in exactly one of the callbacks: `onNone` as well when it fails or gives way to the next request, with the error. */
  async performRequest<Item>(
    { value, fullValue }: SearchOptions,
    entity: string,
    onItems: (items: Item[]) => void,
    onNone: (error?: unknown) => void,
  ): Promise<void> {
    this.abort();
    this.#request = new AbortController();
    const { requests, site } = this.services;
    const query = [`pageSize=20&value=${encodeURIComponent(value)}`, `language=${texts._language}`];
    if (fullValue) query.push(`fullValue=${encodeURIComponent(fullValue)}`);
    const url = `${site.apiRoot}${entity}NameAutoComplete?${query.join('&')}` as Address;
    let items: Item[] | null;
    try {
      items = await requests.getJSON<Item[] | null>(url, { signal: this.#request.signal });
    } catch (error) {
      return onNone(error);
    }
    if (items?.length) onItems(items);
    else onNone();
  }

  abort(): void {
    this.#request?.abort();
  }
}
