import { asOffline, offlineError } from '../../../shell/requests/request-error';
import type { Services } from '../../../shell/services';
import { isHidden } from '../../../shell/user/is-hidden';
import { ViewModel } from '../../../toolkit';

export interface Report<Argument = unknown> {
  render(argument?: Argument): Promise<void>;
}

/** What the reports have in common: each reads its records anew, and changes none. */
export abstract class ReportViewModel<Argument = undefined> extends ViewModel implements Report<Argument> {
  /** false: nothing has happened yet that it could tell of */
  reportAvailable = true;
  optionsVisible = false;

  constructor(protected readonly services: Pick<Services, 'site' | 'user' | 'viewService'>) {
    super();
  }

  /** Rejects with what the user may read. */
  async render(argument?: Argument): Promise<void> {
    if (isHidden(this.services.user, 'records')) {
      this.reportAvailable = false;
      return;
    }
    if (!this.services.site.isOnLine()) throw offlineError();
    await orOffline(this.read(argument));
  }

  protected abstract read(argument?: Argument): Promise<void>;

  onOptionsClick(): void {}

  /** Covers the shown report until it is read again. A failure leads back, as at its opening. */
  protected readAgain(viewId: string, reading: Promise<void>, overlay?: 'linear'): void {
    this.services.viewService.showLoading(viewId, orOffline(reading), overlay);
  }
}

const orOffline = (reading: Promise<void>) => reading.catch((error) => Promise.reject(asOffline(error)));
