import { markRaw } from 'vue';
import { texts } from '../../../localization';
import { messageText } from '../../../shell/dialogs/message-text';
import type { Services } from '../../../shell/services';
import type { DoctorSearchQuery, DoctorSearchReply } from '../../model/directory-search';
import type { DoctorRecord } from '../../model/doctor-record';
import { DoctorSearchContext } from './doctor-search-context';
import { resultFields } from './result-fields';

/** Faster answers show no loader. */
const PATIENCE = 200;

type Kind = keyof typeof resultFields;
type Fields = (typeof resultFields)[Kind];

/** What the tabs write into the screen's view model. */
export type TabFields = Record<Fields['list'], DoctorRecord[]> &
  Record<Fields['isShown' | 'isSlow' | 'hasMore'], boolean> &
  Record<Fields['problem'], string>;

interface TabOwner extends TabFields {
  singleSearch: boolean;
  readonly selectedTab: number;
  setVisibleTab(index: number): void;
}

type Needs = Pick<Services, 'dialogs' | 'doctorService' | 'reports' | 'verifiedDoctorService'>;

/** Runs the searches of one tab and shows their pages. */
export class DoctorSearchTab {
  readonly #fields: Fields;
  readonly noMoreMessage: string;
  readonly searchContext: DoctorSearchContext;
  hasMore = false;

  constructor(
    private readonly services: Needs,
    readonly tabIndex: 0 | 1,
    readonly doctorType: Kind,
    private readonly vm: TabOwner,
  ) {
    this.#fields = resultFields[doctorType];
    this.noMoreMessage = doctorType === 'doctor' ? texts.noMoreDoctors : texts.noMoreHospitals;
    this.searchContext = new DoctorSearchContext(services.verifiedDoctorService);
    // The screen's model is reactive, and answers are compared with what was asked.
    markRaw(this);
  }

  /** why the latest page isn't there */
  get problem(): string {
    return this.vm[this.#fields.problem];
  }

  /** Answers the first page; nothing for a search that failed or was overtaken. */
  loadNewSearch(query: DoctorSearchQuery = {}): Promise<DoctorSearchReply | undefined> {
    // Whoever knows a name needn't know whether it is a doctor's or a clinic's.
    if (!query.name) query.doctorType = this.doctorType;
    this.searchContext.setSearchFilter(query);
    this.vm[this.#fields.isShown] = false;
    const page = this.#loadPage();
    if (this.doctorType === 'doctor') this.#showSearch(query);
    return page;
  }

  /** The next page; after a failure the same one again. */
  async loadMore(): Promise<void> {
    this.vm[this.#fields.hasMore] = false;
    await this.#loadPage();
  }

  showLoading(): void {
    this.vm[this.#fields.isShown] = false;
    this.vm[this.#fields.isSlow] = true;
  }

  /** Nobody waits for the answer any more. */
  stop(): void {
    this.searchContext.cancel();
  }

  /** The clinics are searched without the name, and must not take its one list away. */
  #showSearch(query: DoctorSearchQuery): void {
    this.vm.singleSearch = Boolean(query.name);
    this.vm.setVisibleTab(query.name ? this.tabIndex : this.vm.selectedTab);
    this.services.reports.trackEvent('findDoctor', 'Search', Object.keys(query).join(','));
  }

  async #loadPage(): Promise<DoctorSearchReply | undefined> {
    const { searchContext, vm } = this;
    vm[this.#fields.problem] = '';
    const timer = setTimeout(() => {
      vm[this.#fields.isSlow] = true;
    }, PATIENCE);
    let page: DoctorSearchReply | undefined;
    await searchContext.search((error, result) => {
      page = result;
      this.#show(error, result);
    });
    clearTimeout(timer);
    return page;
  }

  #show(error: unknown, result?: DoctorSearchReply): void {
    const { searchContext, vm } = this;
    const { hasMore, isShown, isSlow, problem } = this.#fields;
    if (result) this.#take(result, searchContext.isNewSearch);
    else vm[problem] = messageText(error, () => {});
    vm[isSlow] = false;
    vm[isShown] = true;
    vm[hasMore] = this.hasMore;
  }

  #take({ hasMore, items }: DoctorSearchReply, isNewSearch: boolean): void {
    const { list } = this.#fields;
    const records = items.map(({ doctorData }) => this.services.doctorService.createDoctorShare(doctorData));
    this.hasMore = hasMore;
    if (!isNewSearch && !records.length) this.#sayNoMore();
    // Nobody changes the records: without proxies a thousand of them stay light.
    else this.vm[list] = markRaw(isNewSearch ? records : [...this.vm[list], ...records]);
  }

  /** The other tab's patient needn't hear of it. */
  #sayNoMore(): void {
    if (this.vm.selectedTab === this.tabIndex) void this.services.dialogs.showMessage(this.noMoreMessage);
  }
}
