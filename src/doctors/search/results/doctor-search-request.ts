/*
 * Passes one query to the directory and hands the error or result to a callback. Cancelling drops
 * that callback, while the directory's own call runs on.
 */
import type { DoctorSearchQuery } from '../../model/directory-search';
import type { VerifiedDoctorService } from '../../verified-doctor-service';

export type SearchAnswer = Awaited<ReturnType<VerifiedDoctorService['search']>>;
type Callback = (error: unknown, result: SearchAnswer['result']) => void;

/** Single request to the directory. After `cancel`, its response is ignored. */
export class DoctorSearchRequest {
  callback?: Callback;
  cancelled = false;

  constructor(private readonly directory: Pick<VerifiedDoctorService, 'search'>) {}

  async start(query: DoctorSearchQuery, callback: Callback): Promise<void> {
    this.callback = callback;
    const { error, result } = await this.directory.search(query);
    // The callback is looked up after the wait, so a `cancel` in the meantime takes effect.
    this.callback?.(error, result);
  }

  cancel(): void {
    this.callback = undefined;
    this.cancelled = true;
  }
}
