import type { DoctorSearchQuery } from '../../model/directory-search';
import type { VerifiedDoctorService } from '../../verified-doctor-service';
import { DoctorSearchRequest, type SearchAnswer } from './doctor-search-request';

/** What a tab asks for, and how far it has read. Only its latest request counts. */
export class DoctorSearchContext {
  parameters: DoctorSearchQuery = {};
  isSearching = false;
  /** The next answer begins a new list. */
  isNewSearch = false;
  currentSearch?: DoctorSearchRequest;
  #overtake?: () => void;

  constructor(private readonly directory: Pick<VerifiedDoctorService, 'search'>) {}

  setSearchFilter(query: DoctorSearchQuery): void {
    this.isNewSearch = true;
    this.parameters = query;
  }

  /** Resolves when `callback` has run, or when a newer search has taken this one's place. */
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
        // A search that failed hasn't begun its list: the next page must not land under the one before.
        if (!error) this.isNewSearch = false;
        resolve();
      });
    });
  }

  /** Whoever waits for the answer goes on without it. */
  cancel(): void {
    this.currentSearch?.cancel();
    this.#overtake?.();
  }
}
