import type { BackStep } from '../../shell/navigation/section-history';
import type { Services } from '../../shell/services';
import { ObservableObject } from '../../toolkit';
import { ReportPickerViewModel } from './picker/report-picker-view-model';
import { reportViews } from './report-views';

declare module '../../shell/services' {
  interface Services {
    reportingService: ReportingService;
  }
}

/** Opens the list of reports, which the user reaches from the profile. */
export class ReportingService extends ObservableObject {
  /** created when the list is opened for the first time, and used again later */
  reportPickerViewModel?: ReportPickerViewModel = undefined;

  constructor(private readonly services: Pick<Services, 'moduleService' | 'viewService'>) {
    super();
  }

  navigateToReportPicker(): void {
    const { moduleService, viewService } = this.services;
    const viewId = moduleService.getModuleByName('reports')!.navigateToView(reportViews.reportPicker)!;
    this.reportPickerViewModel ??= new ReportPickerViewModel(this.services);
    viewService.bindView(viewId, this.reportPickerViewModel);
  }

  onNavigateBack(step: BackStep): void {
    this.services.viewService.onNavigateBack(step);
  }
}
