import { config } from '../../../config';
import { type ControlEvent, controlOf } from '../../../shell/navigation/module-service';
import type { Services } from '../../../shell/services';
import { ViewModel } from '../../../toolkit';

/** The list of the reports. Each of its entries names its report in `data-report`. */
export class ReportPickerViewModel extends ViewModel {
  constructor(private readonly services: Pick<Services, 'moduleService'>) {
    super();
  }

  get conditionsVisible(): boolean {
    return config.featuresConfig.menuConfig.conditionsEnabled;
  }

  onReportSelected(event: ControlEvent): void {
    const report = Number(controlOf(event)?.dataset.report);
    this.services.moduleService.getModuleByName('reports')!.showReport(report);
  }
}
