import { NomenclatureLoader, parseDate } from '../../localization';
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

/** "left": the page is leaving, or the answer came too late to count. */
type News = 'taken' | 'unreachable' | 'left';

/** Whoever hasn't touched the page for so long may have used another device. */
const LONG_PAUSE = 2 * 60_000;

/** Follows the page to the background and back, and brings it up to date with the service each time. */
export class PageLife {
  /** Counts what the page was asked to do, so that a late answer can't undo what came after it. */
  #turn = 0;
  #isInFront = true;
  /** The service couldn't be reached the last time, or the connection was lost since. */
  #isBehind = false;
  /** The connection has come back since the last read began. */
  #isBack = false;
  /** when the user last did something here */
  #used = Date.now();

  constructor(private readonly services: Needs) {}

  follow(): void {
    const { nativeShell, page, reports, userStart } = this.services;
    // Back after a sign-out, the browser may show the page as it was. Its records are nobody's to read, also offline.
    addEventListener('pageshow', ({ persisted }) => persisted && userStart.leaveIfReplaced());
    nativeShell.onPause(() => this.pause());
    nativeShell.onResume(() => {
      if (page.isNativeShell) reports.trackEvent('init', 'RESUME', 'MOBILE');
      void this.resume();
    });
    addEventListener('offline', () => this.onConnectionLost());
    addEventListener('online', () => this.onConnected());
    for (const event of ['focus', 'keydown', 'pointerdown', 'pointermove', 'wheel'])
      addEventListener(event, () => this.#onUse(), { capture: true, passive: true });
  }

  /** What happens on the service from now on doesn't reach the page. */
  onConnectionLost(): void {
    this.#isBehind ||= this.#isInFront;
  }

  /** Fetches what the page has missed, if anything. */
  onConnected(): void {
    this.#isBack = true;
    if (!this.#isBehind) return;
    this.#isBehind = false;
    void this.resume();
  }

  /** A window that stays open beside the phone is never hidden, so nothing else tells of a return to it. */
  #onUse(): void {
    const pause = Date.now() - this.#used;
    this.#used = Date.now();
    if (pause > LONG_PAUSE && this.#isInFront) void this.catchUp();
  }

  pause(): void {
    this.#turn++;
    this.#isBehind = false;
    this.#isInFront = false;
    this.services.webNotifications.stop();
    void callHook(this.services, 'onPauseApp');
  }

  async resume(): Promise<void> {
    this.#isInFront = true;
    this.#used = Date.now();
    this.services.webNotifications.start();
    const news = this.takeNews();
    void callHook(this.services, 'onPrepareResumeApp');
    const result = await news;
    if (result !== 'left') void callHook(this.services, result === 'taken' ? 'onResumeApp' : 'onResumeAppOffline');
  }

  /** The service knows something that the page doesn't, though it was never away. */
  async catchUp(): Promise<void> {
    if ((await this.takeNews()) === 'taken') void callHook(this.services, 'onResumeApp');
  }

  /** Reads the user data again, and the lists that changed on the server since. */
  async takeNews(): Promise<News> {
    const { site, user, userStart } = this.services;
    const turn = ++this.#turn;
    // A connection that is lost while this reads may have taken along what the answer lacks.
    this.#isBehind = false;
    this.#isBack = false;
    let news: UserData | undefined;
    try {
      news = await user.getRefreshPromise();
    } catch (error) {
      if (isSignedOut(error)) {
        void userStart.signInAgain(() => site.redirectToStart());
        return 'left';
      }
    }
    if (turn !== this.#turn) return 'left';
    if (!news) {
      this.#isBehind = true;
      // Nothing else would tell that there is one by now.
      if (this.#isBack) this.onConnected();
      return 'unreachable';
    }
    if (userStart.leaveIfReplaced()) return 'left';
    this.#update(news);
    return 'taken';
  }

  #update(news: UserData): void {
    const { activeProfileService, serviceHooks, user } = this.services;
    const lists = Object.entries(serviceHooks.preloadedEntities ?? {});
    // The dates are those of the account holder. Nothing tells what has changed of a family member.
    const isDated = activeProfileService.isMainProfileActive();
    const changed = lists.filter(([list]) => !isDated || isLater(news.dates[list], user.dates[list]));
    user.apply(news);
    for (const [list, entity] of changed) void callHook(this.services, 'preloadData', list, entity);
    new NomenclatureLoader(user).Refresh();
  }
}

function isLater(date: string | undefined, than: string | undefined): boolean {
  const [newer, older] = [parseDate(date), parseDate(than)];
  return newer && older ? newer > older : false;
}
