import { asOffline, offlineError } from '../../../shell/requests/request-error';
import type { Services } from '../../../shell/services';
import { isHidden } from '../../../shell/user/is-hidden';
import { ViewModel } from '../../../toolkit';

export interface Report<Argument = unknown> {
  render(argument?: Argument): Promise<void>;
}

/** Base class of the reports. Each report reads its records again when it opens. It never changes them. */
export abstract class ReportViewModel<Argument = undefined> extends ViewModel implements Report<Argument> {
  /** false if there are no records for the report yet, or if they aren't shared with this user */
  reportAvailable = true;
  optionsVisible = false;

  constructor(protected readonly services: Pick<Services, 'site' | 'user' | 'viewService'>) {
    super();
  }

  /** Reads the records of the report. Rejects with an error for the user. */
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

  /** Shows a loading indicator over the report if `reading` takes long. If reading fails, shows the error and goes back
   *  to the view before the report. */
  protected readAgain(viewId: string, reading: Promise<void>, overlay?: 'linear'): void {
    this.services.viewService.showLoading(viewId, orOffline(reading), overlay);
  }
}

const orOffline = (reading: Promise<void>) => reading.catch((error) => Promise.reject(asOffline(error)));
