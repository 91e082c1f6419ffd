import { NomenclatureLoader, parseDate } from '../../localization';
import { endPauses } from '../helpers/growing-pause';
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

/** "known": nothing has changed since the last read. "left": the page is leaving, or the answer came too late to count. */
type News = 'taken' | 'known' | 'unreachable' | 'left';

/** Whoever hasn't touched the page for so long may have used another device. */
const LONG_PAUSE = 2 * 60_000;

/** Follows the page to the background and back, and brings it up to date with the service each time. */
export class PageLife {
  /** Counts what the page was asked to do, so that a late answer can't undo what came after it. */
  #turn = 0;
  #isInFront = true;
  /** The lists may have failed meanwhile, or lack more than their dates tell: the next answer counts as new. */
  #isBehind = false;
  /** The connection was lost since the last read began. */
  #isLost = false;
  /** when the user last did something here */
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

  /** What happens on the service from now on doesn't reach the page. */
  onConnectionLost(): void {
    this.#isBehind = true;
    this.#isLost = true;
  }

  /** What happens from now on reaches the page. What has happened since its last read doesn't come by itself. */
  async onConnected(): Promise<void> {
    // At a start the first screen comes first.
    await this.filled;
    if (this.#isInFront) await this.#tell(this.#takeChanges());
  }

  /** A window that stays open beside the phone is never hidden, so nothing else tells of a return to it. */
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

  /** The service knows something that the page doesn't, though it was never away. Who is away gets it at their return. */
  async catchUp(): Promise<void> {
    if (this.#isInFront) await this.#tell(this.takeNews());
  }

  /** Reads the user data again, and the lists that changed on the server since. */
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
    if (turn !== this.#turn) return 'left';
    if (!news) {
      this.#isBehind = true;
      return 'unreachable';
    }
    if (userStart.leaveIfReplaced()) return 'left';
    const isNew = this.#update(news) || this.#isBehind;
    // A connection that was lost while this read may have taken along what the answer lacks.
    this.#isBehind = this.#isLost;
    return isNew ? 'taken' : 'known';
  }

  /** Answers whether anything has changed. */
  #update(news: UserData): boolean {
    const { activeProfileService, serviceHooks, user } = this.services;
    const lists = Object.entries(serviceHooks.preloadedEntities ?? {});
    // The dates are those of the account holder. Nothing tells what has changed of a family member.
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
