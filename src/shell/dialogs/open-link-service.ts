import type { ShellServices } from '../services';

type ProxyPage = Window & { redirectProxy?: { goto(url: string): void } };

type LinkServices = Pick<ShellServices, 'page' | 'links'>;

const PROXY_PAGE = '/redirect-proxy';

/** Window that opens before the address of its link is known, because browsers open windows only during a tap. */
class LinkProxyWindow {
  readonly #proxy: ProxyPage | null = null;

  constructor(private readonly services: LinkServices) {
    if (!services.page.isNativeShell) this.#proxy = window.open(PROXY_PAGE, '_blank');
  }

  /** Opens `url` in the prepared window, or in the phone's browser. Rejects if the browser has blocked the window, or
   *  if the window shows another page. */
  async loadLink(url: string): Promise<void> {
    if (this.services.page.isNativeShell) {
      showLink(url, this.services);
      return;
    }
    const proxy = this.#proxy;
    if (!proxy) throw new Error('The browser refused to open a second window');
    if (!proxy.redirectProxy) await new Promise((resolve) => proxy.addEventListener('load', resolve, { once: true }));
    if (!proxy.redirectProxy) throw new Error('The second window shows another page');
    proxy.redirectProxy.goto(url);
  }

  close(): void {
    this.#proxy?.close();
  }
}

/** Opens a web page in the phone's browser, or in a second window of a browser. Does nothing if the address doesn't
 *  begin with "http". */
export function showLink(url: string, { links }: Pick<ShellServices, 'links'>): void {
  if (/^https?:\/\//i.test(url)) links.openLink(url, '_system');
}

export class OpenLinkService {
  constructor(private readonly services: LinkServices) {}

  prepare(): LinkProxyWindow {
    return new LinkProxyWindow(this.services);
  }
}
