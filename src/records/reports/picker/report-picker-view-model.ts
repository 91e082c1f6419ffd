import { config } from '../../../config';
import { untilIdle } from '../../../shell/helpers/later';
import { type ControlEvent, controlOf } from '../../../shell/navigation/module-service';
import type { Services } from '../../../shell/services';
import { ViewModel } from '../../../toolkit';
import { loadDrawing } from '../../../widgets/charts/load-drawing';

/** List of the reports. Each button has the number of its report in `data-report`. */
export class ReportPickerViewModel extends ViewModel {
  constructor(private readonly services: Pick<Services, 'moduleService'>) {
    super();
  }

  /** Prefetches the code of the reports, because most users open one next. If that fails, the code is loaded when a
   *  report opens. */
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
