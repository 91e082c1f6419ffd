import type { AppLink } from '../../platform/native-shell';
import { deleteCookie, popCookie, readCookie } from '../helpers/cookies';
import type { PageFacts } from '../page-facts';
import type { Reports } from '../reports/reports';
import { stored } from '../storage/keys';

const COOKIE = 'appRequest-';

/** Reads what a link or the site asks the application to open. Reading a request deletes it, unless `keep` is true. */
export class AppRequestReader {
  constructor(
    private readonly services: { page: Pick<PageFacts, 'isNativeShell'>; reports: Pick<Reports, 'trackError'> },
  ) {}

  /** Returns the stored link if its path begins with `prefix`. The link is then deleted unless `keep` is true. */
  getAppLinkData(prefix: string, keep = false): { eventData: AppLink | null; tokenParam: string } {
    const eventData = stored.appLinkEventData.read();
    if (!eventData?.path?.startsWith(prefix)) return { eventData: null, tokenParam: '' };
    if (!keep) stored.appLinkEventData.remove();
    return { eventData, tokenParam: eventData.path.trim().slice(prefix.length) };
  }

  isAppRequest(): boolean {
    return document.cookie.split(';').some((cookie) => cookie.trim().startsWith(COOKIE));
  }

  getAppRequest(name: string, keep = false): string {
    if (this.services.page.isNativeShell) return this.getAppLinkData(`/app-request/${name}/`, keep).tokenParam;
    const cookie = COOKIE + name;
    try {
      return decodeURIComponent((keep ? readCookie : popCookie)(cookie));
    } catch {
      // Deletes the cookie, because reading it would fail again at each start.
      deleteCookie(cookie);
      this.services.reports.trackError(`The token of the request "${name}" can't be read.`);
      return '';
    }
  }
}
