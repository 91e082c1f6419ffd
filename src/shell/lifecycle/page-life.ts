import { NomenclatureLoader, parseDate } from '../../localization';
import { STORED_UNDER } from '../../platform/private-key/private-key-store';
import { wait } from '../helpers/wait';
import { RequestError } from '../requests/request-error';
import type { ShellServices } from '../services';
import { stored } from '../storage/keys';
import type { UserData } from '../user/user-data';
import { callHook } from './call-hook';

type Needs = Pick<
  ShellServices,
  'app' | 'nativeShell' | 'page' | 'reports' | 'serviceHooks' | 'site' | 'user' | 'userStart' | 'webNotifications'
>;

/** The browser names no key when everything was removed. */
const KEY_CHANGES: (string | null)[] = [STORED_UNDER, null];
const SIGN_IN_TIME = 500;

/** "left": the page is leaving, or the answer came too late to count. */
type News = 'taken' | 'unreachable' | 'left';

/** Follows the page to the background and back, and brings it up to date with the service each time. */
export class PageLife {
  /** Counts what the page was asked to do, so that a late answer can't undo what came after it. */
  #turn = 0;
  /** The service couldn't be reached the last time. */
  #isBehind = false;

  constructor(private readonly services: Needs) {}

  follow(): void {
    const { nativeShell, page, reports, userStart } = this.services;
    // Back after a sign-out, the browser may show the page as it was. Its records are nobody's to read, also offline.
    addEventListener('pageshow', ({ persisted }) => persisted && userStart.checkKeys());
    addEventListener('storage', ({ key }) => void this.#onOtherWindow(key));
    nativeShell.onPause(() => this.pause());
    nativeShell.onResume(() => {
      if (page.isNativeShell) reports.trackEvent('init', 'RESUME', 'MOBILE');
      void this.resume();
    });
    addEventListener('online', () => {
      if (this.#isBehind) void this.resume();
    });
  }

  pause(): void {
    this.#turn++;
    this.#isBehind = false;
    this.services.webNotifications.stop();
    void callHook(this.services, 'onPauseApp');
  }

  async resume(): Promise<void> {
    this.services.webNotifications.start();
    const news = this.takeNews();
    void callHook(this.services, 'onPrepareResumeApp');
    const result = await news;
    if (result !== 'left') void callHook(this.services, result === 'taken' ? 'onResumeApp' : 'onResumeAppOffline');
  }

  /** Reads the user data again, and the lists that changed on the server since. */
  async takeNews(): Promise<News> {
    const { page, site, user, userStart } = this.services;
    const turn = ++this.#turn;
    let news: UserData | undefined;
    try {
      news = await user.getRefreshPromise();
    } catch (error) {
      if (error instanceof RequestError && error.status === 401) {
        site.redirectToStart();
        return 'left';
      }
    }
    if (turn !== this.#turn) return 'left';
    this.#isBehind = !news;
    if (!news) return 'unreachable';
    // Somebody else has signed in, in another tab.
    if (String(news.id) !== String(user.id)) {
      page.reload();
      return 'left';
    }
    if (!userStart.checkKeys()) return 'left';
    this.#update(news);
    return 'taken';
  }

  /** Another window of the browser signs out, or somebody else in. What this one sent from now on would be theirs. */
  async #onOtherWindow(key: string | null): Promise<void> {
    const { app, page, site, user } = this.services;
    const isAnothers = () => String(stored.vemo.read()?.id ?? user.id) !== String(user.id);
    const isKeyGone = () => !user.getUserPrivateData();
    if (!(key === stored.vemo.key && isAnothers()) && !(KEY_CHANGES.includes(key) && isKeyGone())) return;
    app.showLoading(0);
    // A sign-in writes one thing after the other. The page that it leads to needs them all.
    await wait(SIGN_IN_TIME);
    if (isAnothers()) page.reload();
    else if (isKeyGone()) site.redirectToStart();
    else app.hideLoading();
  }

  #update(news: UserData): void {
    const { serviceHooks, user } = this.services;
    const lists = Object.entries(serviceHooks.preloadedEntities ?? {});
    const changed = lists.filter(([list]) => isLater(news.dates[list], user.dates[list]));
    user.apply(news);
    for (const [list, entity] of changed) void callHook(this.services, 'preloadData', list, entity);
    new NomenclatureLoader(user).Refresh();
  }
}

function isLater(date: string | undefined, than: string | undefined): boolean {
  const [newer, older] = [parseDate(date), parseDate(than)];
  return newer && older ? newer > older : false;
}
