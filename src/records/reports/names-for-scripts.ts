import type { publicViewService } from '../../shell/navigation/public-view-service';
import type { Services } from '../../shell/services';

/** What scripts of editions find of the reports beside what the application calls itself. */
export function publishReportNames({ moduleService }: Services): void {
  const { $vs } = globalThis as unknown as { $vs: ReturnType<typeof publicViewService> };
  const module = moduleService.getModuleByName('reports')!;
  const navigateToReport = module.navigateToReport.bind(module);
  Object.assign(module, {
    /** A report of an edition's own may have a view that nobody knows yet. */
    navigateToReport(...[viewId, viewModel, argument]: Parameters<typeof navigateToReport>) {
      if (!$vs.viewsById[viewId]) $vs.register(viewId, viewId);
      navigateToReport(viewId, viewModel, argument);
    },
  });
}
