import { texts } from '../localization';
import { placeholderModule } from '../shell/placeholder/section-placeholder';
import { sectionIcons } from '../shell/section-icons';
import type { Services } from '../shell/services';
import { conditionListView, conditionStartView, conditionView } from './conditions/views';

export function registerRecords(services: Services): void {
  const { featureParts, moduleService, payloadTypes, viewService } = services;
  featureParts.add('records', { load: async () => (await import('./services')).createRecordServices });
  viewService.registerViews([conditionListView, conditionStartView, conditionView]);
  moduleService.register('condition', { features: ['records'] });
  const reminders = placeholderModule(services, 'reminders', {
    icon: sectionIcons.reminders,
    title: texts.reminders,
    text: texts.remindersComing,
  });
  moduleService.register('reminders', reminders);
  payloadTypes.register('treatmentReminder', { process: () => reminders.refresh?.(), section: 'reminders' });
  // These have no section of their own: their screens open from the conditions and the profile.
  for (const name of ['treatment', 'vitals', 'reports']) moduleService.register(name, {});
}
