import { texts } from '../../localization';
import type { ShellServices } from '../services';
import type { Address } from './operations';

interface SearchOptions {
  value: string;
  /** the whole text, if the user is typing one of several values in it */
  fullValue?: string;
  /** index of the value that is being typed */
  index?: number;
  separator?: string;
}

/** Suggests names while the user types. Only one request runs at a time: a new request aborts the previous one. */
export class AutoCompleteService {
  #request?: AbortController;

  constructor(private readonly services: Pick<ShellServices, 'requests' | 'site'>) {}

  /** Returns the value in which the caret is. With `separator`, the text can contain several values. */
  getSearchOptions(text: string, caret: number, separator?: string): SearchOptions {
    if (!separator) return { value: text };
    const mark = separator.trim();
    const index = text.slice(0, caret).split(mark).length - 1;
    return { value: text.split(mark)[index]!.trim(), fullValue: text, index, separator };
  }

  /** Reads suggestions, then calls exactly one of the callbacks. `onNone` gets the error if the request failed or was
   *  aborted by the next one. */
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
