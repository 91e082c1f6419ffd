/*
 * Connects the reports with the rest of the app at startup: it registers their views, creates the
 * module and the service, and adds a history row to the profile. The same instances are shared
 * through `services`, the module registry and the public names.
 */
import { texts } from '../../localization';
import type { Services } from '../../shell/services';
import { reportViews } from './report-views';
import { ReportingService } from './reporting-service';
import { ReportsModule } from './reports-module';
import * as views from './views';

const clock = 'M12 2.5A9.5 9.5 0 1 0 21.5 12 9.5 9.5 0 0 0 12 2.5zm1 10.1 4.2 2.5-1 1.7L11 13.7V6.5h2z';

export function registerReports(services: Services): void {
  const { moduleService, profileRows, publicNames, viewService } = services;
  viewService.registerViews(Object.values(views));
  const reportsModule = new ReportsModule(services);
  const reportingService = new ReportingService(services);
  services.reportingService = reportingService;
  // Other code finds the module by this name, so the two must change together.
  moduleService.register('reports', reportsModule);
  publicNames.ofVemo({ reports: { reportViews, reportingService, reportsModule } });
  profileRows.push({
    name: 'history',
    text: texts.history,
    icon: clock,
    group: 'person',
    order: 35,
    isOfParent: true,
    open: () => reportingService.navigateToReportPicker(),
  });
}
