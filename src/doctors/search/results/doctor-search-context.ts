import type { DoctorSearchQuery } from '../../model/directory-search';
import type { VerifiedDoctorService } from '../../verified-doctor-service';
import { DoctorSearchRequest, type SearchAnswer } from './doctor-search-request';

/** Query and running request of one tab of the results (doctors or clinics). A new search cancels the previous one. */
export class DoctorSearchContext {
  parameters: DoctorSearchQuery = {};
  isSearching = false;
  /** true if the next response begins a new list */
  isNewSearch = false;
  currentSearch?: DoctorSearchRequest;
  #overtake?: () => void;

  constructor(private readonly directory: Pick<VerifiedDoctorService, 'search'>) {}

  setSearchFilter(query: DoctorSearchQuery): void {
    this.isNewSearch = true;
    this.parameters = query;
  }

  /** Resolves when `callback` has run, or when this search is cancelled, for example by a newer one. */
  search(callback: (error: unknown, result: SearchAnswer['result']) => void): Promise<void> {
    this.cancel();
    this.isSearching = true;
    const request = new DoctorSearchRequest(this.directory);
    this.currentSearch = request;
    return new Promise((resolve) => {
      this.#overtake = resolve;
      void request.start(this.parameters, (error, result) => {
        this.isSearching = false;
        const last = result?.items.at(-1);
        if (last) this.parameters.lastItem = last;
        callback(error, result);
        // If the search has failed, `isNewSearch` stays true: a repeated search then replaces the old results, and
        // doesn't add to them.
        if (!error) this.isNewSearch = false;
        resolve();
      });
    });
  }

  /** Cancels the search. Its promise resolves without a result. */
  cancel(): void {
    this.currentSearch?.cancel();
    this.#overtake?.();
  }
}
