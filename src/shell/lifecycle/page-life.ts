import { NomenclatureLoader, parseDate } from '../../localization';
import { endPauses } from '../helpers/backoff';
import { isPageFilled } from '../helpers/later';
import { isSignedOut } from '../requests/request-error';
import type { ShellServices } from '../services';
import type { UserData } from '../user/user-data';
import { callHook } from './call-hook';

type Needs = Pick<
  ShellServices,
  | 'activeProfileService'
  | 'nativeShell'
  | 'page'
  | 'reports'
  | 'serviceHooks'
  | 'site'
  | 'user'
  | 'userStart'
  | 'webNotifications'
>;

/** Result of reading the user data. "taken": something has changed since the last read. "known": nothing has changed.
 *  "unreachable": the service couldn't be reached. "outdated": a later read has begun meanwhile, or the page has gone to
 *  the background. "left": the page is being left. */
type News = 'taken' | 'known' | 'unreachable' | 'outdated' | 'left';

/** If the user hasn't used the page for this many milliseconds, they may have used another device in the meantime. So
 *  at the next use, the page reads what has changed on the service. */
const LONG_PAUSE = 2 * 60_000;

/** Lifecycle of the page. Notices when the page goes to the background and when it returns. After the return, it reads
 *  what has changed on the service. */
export class PageLife {
  /** Counts the reads of the user data, and how often the page has gone to the background. If the count has changed
   *  when a reply arrives, the reply is ignored. */
  #turn = 0;
  #isInFront = true;
  /** true if the page may have missed changes on the service */
  #isBehind = false;
  /** True if the connection was lost after the page had last begun to read the user data from the service. Later
   *  changes may then be missing, so the page has to read the data again. */
  #isLost = false;
  /** time of the user's last action */
  #used = Date.now();

  constructor(
    private readonly services: Needs,
    private readonly filled: Promise<unknown> = isPageFilled,
  ) {}

  follow(): void {
    const { nativeShell, page, reports } = this.services;
    nativeShell.onPause(() => this.pause());
    nativeShell.onResume(() => {
      if (page.isNativeShell) reports.trackEvent('init', 'RESUME', 'MOBILE');
      void this.resume();
    });
    addEventListener('offline', () => this.onConnectionLost());
    addEventListener('online', () => void this.onConnected());
    for (const event of ['focus', 'keydown', 'pointerdown', 'pointermove', 'wheel'])
      addEventListener(event, () => this.#onUse(), { capture: true, passive: true });
  }

  /** Called when the page can't receive events from the service any more. */
  onConnectionLost(): void {
    this.#isBehind = true;
    this.#isLost = true;
  }

  /** Called when the page can receive events from the service again. Reads what has changed meanwhile, because missed
   *  events aren't sent again. */
  async onConnected(): Promise<void> {
    // Waits until the first screen is filled, because that has priority during the start.
    await this.filled;
    if (this.#isInFront) await this.#tell(this.#takeChanges());
  }

  /** Notices the user's return to a window that has stayed visible. */
  #onUse(): void {
    const pause = Date.now() - this.#used;
    this.#used = Date.now();
    if (pause > LONG_PAUSE) void this.catchUp();
  }

  pause(): void {
    this.#turn++;
    this.#isInFront = false;
    this.services.webNotifications.stop();
    void callHook(this.services, 'onPauseApp');
  }

  async resume(): Promise<void> {
    this.#isInFront = true;
    this.#used = Date.now();
    endPauses();
    this.services.webNotifications.start();
    const news = this.takeNews();
    void callHook(this.services, 'onPrepareResumeApp');
    await this.#tell(news);
  }

  /** Reads what has changed on the service. In the background this does nothing, because the return to the foreground
   *  reads everything. */
  async catchUp(): Promise<void> {
    if (this.#isInFront) await this.#tell(this.takeNews());
  }

  /** Reads the user data again, and the lists that have changed on the service. */
  takeNews(): Promise<News> {
    this.#isBehind = true;
    return this.#takeChanges();
  }

  async #tell(news: Promise<News>): Promise<void> {
    const result = await news;
    if (result === 'taken') void callHook(this.services, 'onResumeApp');
    else if (result === 'unreachable') void callHook(this.services, 'onResumeAppOffline');
  }

  async #takeChanges(): Promise<News> {
    const { site, user, userStart } = this.services;
    const turn = ++this.#turn;
    const key = user.getUserPrivateData();
    this.#isLost = false;
    let news: UserData | undefined;
    try {
      news = await user.getRefreshPromise();
    } catch (error) {
      if (isSignedOut(error)) {
        void userStart.signInAgain(key, () => site.redirectToStart());
        return 'left';
      }
    }
    if (turn !== this.#turn) return 'outdated';
    if (!news) {
      this.#isBehind = true;
      return 'unreachable';
    }
    if (userStart.leaveIfReplaced()) return 'left';
    const isNew = this.#update(news) || this.#isBehind;
    // If the connection was lost during this read, the page may have missed changes that were made after the service's
    // answer. The next read then counts as new, even if its data looks unchanged.
    this.#isBehind = this.#isLost;
    return isNew ? 'taken' : 'known';
  }

  /** Takes over new user data, and reads the lists that have changed. Returns whether anything has changed. */
  #update(news: UserData): boolean {
    const { activeProfileService, serviceHooks, user } = this.services;
    const lists = Object.entries(serviceHooks.preloadedEntities ?? {});
    // `dates` shows changes only in the lists of the account holder. For another family member, all lists are read
    // again if they may be out of date.
    const isDated = activeProfileService.isMainProfileActive();
    const hasChanged = (list: string) => isLater(news.dates[list], user.dates[list]);
    const isNew = Object.keys(news.dates).some((list) => !user.dates[list] || hasChanged(list));
    const changed = lists.filter(([list]) => (isDated ? hasChanged(list) : this.#isBehind));
    user.apply(news);
    for (const [list, entity] of changed) void callHook(this.services, 'preloadData', list, entity);
    new NomenclatureLoader(user).Refresh();
    return isNew;
  }
}

function isLater(date: string | undefined, than: string | undefined): boolean {
  const [newer, older] = [parseDate(date), parseDate(than)];
  return newer && older ? newer > older : false;
}
