import { untilStartIsOver } from '../shell/helpers/later';
import type { Services } from '../shell/services';
import { conditionListView, conditionStartView, conditionView } from './conditions/views';
import { registerReports } from './reports/register';
import { registerVitals } from './vitals/register';

/** What the health record needs of the start. Its modules take the place of these names once their code is there. */
export function registerRecords(services: Services): void {
  const { appState, featureParts, moduleService, payloadTypes, reports, viewService } = services;
  featureParts.add('records', { load: async () => (await import('./services')).createRecordServices });
  viewService.registerViews([conditionListView, conditionStartView, conditionView]);
  for (const name of ['condition', 'reminders', 'treatment']) moduleService.register(name, { features: ['records'] });
  registerReports(services);
  registerVitals(services);

  const updateReminders = async () => {
    await featureParts.ready('records');
    await moduleService.getModuleByName('reminders')?.updateReminders();
  };
  payloadTypes.register('treatmentReminder', { process: updateReminders, section: 'reminders' });
  // The tab shows how much is due, whichever section is open. Nobody waits for that at a slow start.
  let isStartOver: Promise<void> | undefined;
  appState.bind('running', () => {
    isStartOver ??= untilStartIsOver();
    void isStartOver.then(updateReminders).catch((error) => reports.trackError(error));
  });
}
