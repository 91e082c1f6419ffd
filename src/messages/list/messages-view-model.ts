import { config } from '../../config';
import { takesCases } from '../../doctors';
import { calendar } from '../../localization';
import type { Services } from '../../shell/services';
import { askScript, ViewModel } from '../../toolkit';
import type { ThreadRecord } from '../model/thread-record';
import { type ThreadListItem, threadListItem } from './thread-list-item';

interface ListEvents {
  threadSelected: { thread: ThreadRecord };
  sendCase: object;
  readAgain: object;
}

const PATIENCE = 500;
const LONGEST_WAIT = 5000;

/** List of conversations, the newest first. It exists until the page is closed. */
export class MessagesViewModel extends ViewModel<ListEvents> {
  threadModels: ThreadListItem[] = [];
  /** True while placeholders are shown instead of conversations: at the start, and after a press on "Try again". */
  isFirstLoad = true;
  isLoadingThreads = false;
  /** Reason why the conversations couldn't be loaded. */
  problem = '';
  sourceThreads?: ThreadRecord[];
  #timers: ReturnType<typeof setTimeout>[] = [];

  /** True if the screen has a button for the symptom checker. */
  showBotOnMessages = false;

  /** True if the service's own doctors accept cases from the patient's country. */
  shouldAllowCase = false;

  constructor(private readonly services: Services) {
    super();
    const { verifiedDoctorService } = services;
    const checkCountry = () => {
      this.shouldAllowCase = takesCases(verifiedDoctorService.getCurrentCountry());
    };
    checkCountry();
    void this.readSettings();
    this.track(() => verifiedDoctorService.events.bind('currentCountryChange', checkCountry));
    this.track(() =>
      calendar.onChange(() => {
        this.threadModels = this.threadModels.map(({ thread }) => this.rowOf(thread));
      }),
    );
  }

  async readSettings(): Promise<void> {
    const { nativeShell, page, user } = this.services;
    const flag = await user.getFeatureFlag('showBotOnMessages');
    const isIphoneApp = page.isNativeShell && nativeShell.device.system === 'ios';
    if (flag !== undefined && flag !== null) this.setSettings({ showBotOnMessages: Boolean(flag) && !isIphoneApp });
  }

  setSettings({ showBotOnMessages = this.showBotOnMessages }: { showBotOnMessages?: boolean }): void {
    this.showBotOnMessages = showBotOnMessages;
  }

  get hasMessages(): boolean {
    return this.threadModels.length > 0;
  }

  get isSearchOffered(): boolean {
    return Boolean(config.featuresConfig.vemoraSearchVisible);
  }

  get showFavoriteDoctors(): boolean {
    return config.ordavioInApp && config.featuresConfig.menuConfig.favoriteDoctorsVisible;
  }

  loadThreads(threads: ThreadRecord[], problem = ''): void {
    this.isFirstLoad = false;
    this.problem = problem;
    if (threads === this.sourceThreads) return;
    this.sourceThreads = threads;
    this.threadModels = threads.map((thread) => this.rowOf(thread)).sort((a, b) => b.sortDate - a.sortDate);
  }

  /** Updates one row of the list. Without `item`, the conversation was deleted, and its row is removed. */
  refreshThreads(item: ThreadRecord | undefined, oldItem: ThreadRecord | null): void {
    const key = (item ?? oldItem)?.threadKey;
    const others = this.threadModels.filter(({ threadKey }) => threadKey !== key);
    if (!item) {
      this.threadModels = others;
      return;
    }
    const row = this.rowOf(item);
    const isNew = others.length === this.threadModels.length;
    const place = isNew ? 0 : others.findIndex(({ sortDate }) => sortDate <= row.sortDate);
    others.splice(place < 0 ? others.length : place, 0, row);
    this.threadModels = others;
  }

  /** Shows or hides the spinner. It appears only after a delay, and disappears after a time-out in case there is no
   *  reply. */
  showLoadingThreads(isShown = true): void {
    for (const timer of this.#timers.splice(0)) clearTimeout(timer);
    if (!isShown) {
      this.isLoadingThreads = false;
      return;
    }
    const set = (isLoading: boolean) => () => {
      this.isLoadingThreads = isLoading;
    };
    this.#timers = [setTimeout(set(true), PATIENCE), setTimeout(set(false), PATIENCE + LONGEST_WAIT)];
  }

  onThreadSelect({ thread }: ThreadListItem): void {
    this.trigger('threadSelected', { thread });
  }

  async onOpenBot(): Promise<void> {
    const { moduleService, navigation } = this.services;
    await navigation.delayHandler();
    moduleService.getModuleByName('messages')?.navigateToBot();
  }

  async onOpenFavDoctors(): Promise<void> {
    const { moduleService, navigation } = this.services;
    await navigation.delayHandler();
    moduleService.getModuleByName('messages')?.openFavDoctors();
  }

  /** Called by a button that only the editions of some clinics have. */
  async onScheduleAppointment(): Promise<void> {
    const { moduleService, navigation } = this.services;
    await navigation.delayHandler();
    if (config.featuresConfig.ordavioIntegrationEnabled) moduleService.getModuleByName('calendars')?.openStartPage();
  }

  onReadAgain(): void {
    this.isFirstLoad = true;
    this.problem = '';
    this.trigger('readAgain', {});
  }

  onSendCase(): void {
    this.trigger('sendCase', {});
  }

  onOpenVemoraSearch(): void {
    this.services.sectionService.goToSection('search');
  }

  get #hasFamily(): boolean {
    const { activeProfileService } = this.services;
    if (activeProfileService.isFamilyKnown()) return activeProfileService.hasFamilyMembers();
    // Until the profile is loaded, a conversation about a family member shows that the user has a family.
    return Boolean(this.sourceThreads?.some(({ originalShare }) => originalShare.childId));
  }

  prepareThreadModel(thread: ThreadRecord): ThreadListItem {
    return threadListItem(thread, this.#hasFamily);
  }

  rowOf(thread: ThreadRecord): ThreadListItem {
    // A clinic's scripts can replace `prepareThreadModel`, and their function may fail or return nothing.
    return askScript(() => this.prepareThreadModel(thread)) ?? threadListItem(thread, this.#hasFamily);
  }
}
