import { markRaw } from 'vue';
import { texts } from '../../../localization';
import { messageText } from '../../../shell/dialogs/message-text';
import type { Services } from '../../../shell/services';
import type { DoctorSearchQuery, DoctorSearchReply } from '../../model/directory-search';
import type { DoctorRecord } from '../../model/doctor-record';
import { DoctorSearchContext } from './doctor-search-context';
import { resultFields } from './result-fields';

/** Delay in milliseconds before the loading indicator appears. Faster responses show none. */
const PATIENCE = 200;

type Kind = keyof typeof resultFields;
type Fields = (typeof resultFields)[Kind];

/** Fields of the screen's view model that the tabs write. */
export type TabFields = Record<Fields['list'], DoctorRecord[]> &
  Record<Fields['isShown' | 'isSlow' | 'hasMore'], boolean> &
  Record<Fields['problem'], string>;

interface TabOwner extends TabFields {
  singleSearch: boolean;
  readonly selectedTab: number;
  setVisibleTab(index: number): void;
}

type Needs = Pick<Services, 'dialogs' | 'doctorService' | 'reports' | 'verifiedDoctorService'>;

/** Runs the searches of one tab of the results (doctors or clinics), and writes what they find into the screen's view
 *  model. */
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
    // Prevents the reactive view model from making a proxy of this object, because comparisons between a proxy and its
    // original fail.
    markRaw(this);
  }

  /** error message if the latest page could not be loaded */
  get problem(): string {
    return this.vm[this.#fields.problem];
  }

  /** Starts a search. Resolves with its first page, or with nothing if it has failed or was replaced by a newer one. */
  loadNewSearch(query: DoctorSearchQuery = {}): Promise<DoctorSearchReply | undefined> {
    // A search by name finds both doctors and clinics, because the name may be that of a doctor or of a clinic.
    if (!query.name) query.doctorType = this.doctorType;
    this.searchContext.setSearchFilter(query);
    this.vm[this.#fields.isShown] = false;
    const page = this.#loadPage();
    // The screen shows either two tabs, one for doctors and one for clinics, or a single list if the patient has
    // entered a name. Each tab has its own object of this class. Only the object for doctors is given the name, so only
    // this object tells the screen what to show.
    if (this.doctorType === 'doctor') this.#showSearch(query);
    return page;
  }

  /** Loads the next page. After a failure, this is the same page again. */
  async loadMore(): Promise<void> {
    this.vm[this.#fields.hasMore] = false;
    await this.#loadPage();
  }

  showLoading(): void {
    this.vm[this.#fields.isShown] = false;
    this.vm[this.#fields.isSlow] = true;
  }

  /** Cancels the running search. */
  stop(): void {
    this.searchContext.cancel();
  }

  /** Shows one list for a search by name, and two tabs for any other search. */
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
    // Records are never changed, so they need no proxies. These would slow down a list with a thousand records.
    else this.vm[list] = markRaw(isNewSearch ? records : [...this.vm[list], ...records]);
  }

  /** Shows that there are no more results, unless the patient is looking at the other tab. */
  #sayNoMore(): void {
    if (this.vm.selectedTab === this.tabIndex) void this.services.dialogs.showMessage(this.noMoreMessage);
  }
}
