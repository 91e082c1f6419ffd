import { untilStartIsOver } from '../shell/helpers/later';
import type { Services } from '../shell/services';
import { conditionListView, conditionStartView, conditionView } from './conditions/views';
import { registerReports } from './reports/register';
import { registerVitals } from './vitals/register';

/** Registers the parts of the health record that must be known when the application starts. */
export function registerRecords(services: Services): void {
  const { appState, featureParts, moduleService, payloadTypes, reports, viewService } = services;
  featureParts.add('records', { load: async () => (await import('./services')).createRecordServices });
  viewService.registerViews([conditionListView, conditionStartView, conditionView]);
  // Placeholders: the modules themselves are loaded later.
  for (const name of ['condition', 'reminders', 'treatment']) moduleService.register(name, { features: ['records'] });
  registerReports(services);
  registerVitals(services);

  const updateReminders = async () => {
    await featureParts.ready('records');
    await moduleService.getModuleByName('reminders')?.updateReminders();
  };
  payloadTypes.register('treatmentReminder', { process: updateReminders, section: 'reminders' });
  // The tab bar shows how many doses are due, whichever section is open. This number isn't urgent, so the doses are
  // counted only after the application has started.
  let isStartOver: Promise<void> | undefined;
  appState.bind('running', () => {
    isStartOver ??= untilStartIsOver();
    void isStartOver.then(updateReminders).catch((error) => reports.trackError(error));
  });
}
