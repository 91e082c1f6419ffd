import { texts } from '../../localization';
import { showLink } from '../../shell/dialogs/open-link-service';
import type { Services } from '../../shell/services';
import { parseAddress } from '../../toolkit/parse-address';

type ProxyPage = Window & { redirectProxy?: { goto(url: string): void } };

type Needs = Pick<Services, 'dialogs' | 'links' | 'page' | 'reports'>;

/** Result pages of the site close the window that was opened last, and so do scripts of editions. */
export const openedLast = globalThis as { vemoraPayment_lastOpenedWin?: Window | null };

/** The page that waits for the provider's address. It is our own, and knows its opener. */
const FIRST_PAGE = '/payment-redirect';
const RESULTS = /-result\//;
const TIMEOUT = 5000;
const STEP = 50;

/** Where one payment is made: a second window, or the phone's browser. Browsers open a window only during a press, so it
 *  is there before the provider's address is. */
export class PaymentWindow {
  readonly #page: ProxyPage | null = null;
  #timer?: ReturnType<typeof setInterval>;
  /** By which the site knows what is paid there. Some addresses of providers don't name it. */
  orderId?: string;

  constructor(private readonly services: Needs) {
    if (services.page.isNativeShell) return;
    // Whoever begins anew has given up the window before. Left open, it could be paid as well.
    openedLast.vemoraPayment_lastOpenedWin?.close();
    this.#page = window.open(FIRST_PAGE, '_blank');
    openedLast.vemoraPayment_lastOpenedWin = this.#page;
  }

  /** Shows the provider's page once the window can take its address. */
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

  /** Whether the patient could still pay there. */
  get isAsking(): boolean {
    const page = this.#page;
    if (!page || page.closed) return false;
    try {
      return !RESULTS.test(page.location.pathname);
    } catch {
      // It shows the provider's own page.
      return true;
    }
  }

  close(): void {
    clearInterval(this.#timer);
    this.#page?.close();
  }

  /** Answers whether nothing is left to do: a window that the patient has closed wants no address. */
  #hand(url: string): boolean {
    const page = this.#page;
    if (!page) return false;
    if (page.closed) return true;
    try {
      if (!page.redirectProxy) return false;
      page.redirectProxy.goto(url);
      return true;
    } catch {
      // The window shows somebody else's page: the time runs out.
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
