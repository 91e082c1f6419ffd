import type { publicViewService } from '../../shell/navigation/public-view-service';
import type { Services } from '../../shell/services';

/** Lets a clinic's scripts open reports of their own. */
export function publishReportNames({ moduleService }: Services): void {
  const { $vs } = globalThis as unknown as { $vs: ReturnType<typeof publicViewService> };
  const module = moduleService.getModuleByName('reports')!;
  const navigateToReport = module.navigateToReport.bind(module);
  Object.assign(module, {
    /** Opens a report. If the script hasn't registered the view of this report yet, registers it first. */
    navigateToReport(...[viewId, viewModel, argument]: Parameters<typeof navigateToReport>) {
      if (!$vs.viewsById[viewId]) $vs.register(viewId, viewId);
      navigateToReport(viewId, viewModel, argument);
    },
  });
}
