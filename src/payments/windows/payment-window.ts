import { texts } from '../../localization';
import { showLink } from '../../shell/dialogs/open-link-service';
import type { Services } from '../../shell/services';
import { parseAddress } from '../../toolkit/parse-address';

type ProxyPage = Window & { redirectProxy?: { goto(url: string): void } };

type Needs = Pick<Services, 'dialogs' | 'links' | 'page' | 'reports'>;

/** The payment window that was opened last. It is global, because result pages of
 *  the site and scripts of clinics close it. */
export const openedLast = globalThis as { vemoraPayment_lastOpenedWin?: Window | null };

/** Page that waits for the provider's address. It is on our own site, so the application can pass the address to it. */
const FIRST_PAGE = '/payment-redirect';
const RESULTS = /-result\//;
const TIMEOUT = 5000;
const STEP = 50;

/** Window in which the patient pays. In the phone application, the phone's browser takes its place. */
export class PaymentWindow {
  readonly #page: ProxyPage | null = null;
  #timer?: ReturnType<typeof setInterval>;
  /** Id of the order, with which the site can be asked whether the order is paid. Undefined if the provider's address
   *  doesn't contain it. */
  orderId?: string;

  constructor(private readonly services: Needs) {
    if (services.page.isNativeShell) return;
    // A new payment closes the window of the one before. Otherwise, the patient could pay in both.
    openedLast.vemoraPayment_lastOpenedWin?.close();
    // Browsers open a window only during a press, but the provider's address arrives later.
    this.#page = window.open(FIRST_PAGE, '_blank');
    openedLast.vemoraPayment_lastOpenedWin = this.#page;
  }

  /** Shows the provider's page as soon as the window can receive its address. */
  open(url: string, orderId = orderIn(url)): void {
    const { page } = this.services;
    this.orderId = orderId;
    if (!/^https?:\/\//i.test(url)) {
      this.#giveUp(`A payment page has no web address: ${url.slice(0, 20)}`);
      return;
    }
    if (page.isNativeShell) {
      showLink(url, this.services);
      return;
    }
    const end = Date.now() + TIMEOUT;
    const hand = () => {
      if (this.#hand(url)) clearInterval(this.#timer);
      else if (!this.#page) this.#giveUp('The payment window was not opened');
      else if (Date.now() >= end) this.#giveUp('The payment window did not load');
    };
    this.#timer = setInterval(hand, STEP);
    hand();
  }

  /** True if the patient could still pay in this window. */
  get isAsking(): boolean {
    const page = this.#page;
    if (!page || page.closed) return false;
    try {
      return !RESULTS.test(page.location.pathname);
    } catch {
      // Access is denied, because the window shows the provider's page.
      return true;
    }
  }

  close(): void {
    clearInterval(this.#timer);
    this.#page?.close();
  }

  /** Passes the address to the window. Returns true once nothing is left to do, for example
   *  because the patient has closed the window. */
  #hand(url: string): boolean {
    const page = this.#page;
    if (!page) return false;
    if (page.closed) return true;
    try {
      if (!page.redirectProxy) return false;
      page.redirectProxy.goto(url);
      return true;
    } catch {
      // Access is denied, because the window shows another site. `open` tries again until its time-out.
      return false;
    }
  }

  #giveUp(reason: string): void {
    const { dialogs, reports } = this.services;
    this.close();
    reports.trackError(reason);
    void dialogs.showMessage(texts.timeoutMessage);
  }
}

function orderIn(url: string): string | undefined {
  const query = parseAddress(url)?.searchParams;
  return query?.get('orderId') ?? query?.get('checkoutId') ?? undefined;
}
