import { texts } from '../../localization';
import { download } from '../helpers/download';
import type { ShellServices } from '../services';

type Needs = Pick<ShellServices, 'app' | 'requests' | 'site' | 'page' | 'links' | 'dialogs'>;

/** Helper functions for the application and for clinics' scripts. */
export class UtilService {
  constructor(private readonly services: Needs) {}

  /** Downloads a document that the site creates from `data`. `prefix` is the path of the site's page for such
   *  documents. */
  async customDownloadFile(data: unknown, prefix: string): Promise<void> {
    const { app, requests, site, page, links, dialogs } = this.services;
    const order = { customCodeData: { data, language: texts._language } };
    app.showLoading();
    try {
      const { code } = await requests.postJSON<{ code: string }>('generateDownloadCode', order);
      const address = `${site.root}/${prefix}/${code}`;
      if (page.isNativeShell) links.openLinkSafe(address);
      else download(address);
    } catch (error) {
      dialogs.showMessage(error);
    } finally {
      app.hideLoading();
    }
  }

  /** Returns a field of a record. `key` can also be a path such as "address.city". If such a path leads nowhere,
   *  returns null. */
  getValueByKey(record: object, key: string): unknown {
    if (!key.includes('.')) return (record as Record<string, unknown>)[key];
    return key
      .split('.')
      .reduce<unknown>((value, step) => (value as Record<string, unknown> | null)?.[step] ?? null, record);
  }

  /** Binary search in a list in ascending order. Finds the element that equals `value`, or whose `field` does. */
  binarySearch<Element>(
    list: Element[],
    value: unknown,
    field?: keyof Element,
    low = 0,
    high = list.length - 1,
  ): { element: Element; index: number } | null {
    if (low > high) return null;
    const index = low + Math.floor((high - low) / 2);
    const element = list[index]!;
    const found = field === undefined ? element : element[field];
    if (found === value) return { element, index };
    return (found as number) < (value as number)
      ? this.binarySearch(list, value, field, index + 1, high)
      : this.binarySearch(list, value, field, low, index - 1);
  }
}
