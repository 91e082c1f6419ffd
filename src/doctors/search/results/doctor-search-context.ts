import type { DoctorSearchQuery } from '../../model/directory-search';
import type { VerifiedDoctorService } from '../../verified-doctor-service';
import { DoctorSearchRequest, type SearchAnswer } from './doctor-search-request';

/** State of a tab's search: the query, and how much was loaded. Only the latest request counts. */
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

  /** Resolves when `callback` has run, or when a newer search has replaced this one. */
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
        // After a failed search, the next page still begins a new list. Otherwise it would be added to the old results.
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
