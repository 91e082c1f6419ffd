import { config } from '../../../config';
import { untilIdle } from '../../../shell/helpers/later';
import { type ControlEvent, controlOf } from '../../../shell/navigation/module-service';
import type { Services } from '../../../shell/services';
import { ViewModel } from '../../../toolkit';
import { loadDrawing } from '../../../widgets/charts/load-drawing';

/** The list of the reports. Each of its entries names its report in `data-report`. */
export class ReportPickerViewModel extends ViewModel {
  constructor(private readonly services: Pick<Services, 'moduleService'>) {
    super();
  }

  /** Almost everybody who sees the list opens a report next. Without a connection that asks again. */
  async onViewShown(): Promise<void> {
    await untilIdle();
    await Promise.allSettled([import('../create-report'), loadDrawing()]);
  }

  get conditionsVisible(): boolean {
    return config.featuresConfig.menuConfig.conditionsEnabled;
  }

  onReportSelected(event: ControlEvent): void {
    const report = Number(controlOf(event)?.dataset.report);
    this.services.moduleService.getModuleByName('reports')!.showReport(report);
  }
}
