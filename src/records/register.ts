import { texts } from '../localization';
import { placeholderModule } from '../shell/placeholder/section-placeholder';
import { sectionIcons } from '../shell/section-icons';
import type { Services } from '../shell/services';
import { registerVitals } from './vitals/register';

export function registerRecords(services: Services): void {
  const condition = placeholderModule(services, 'condition', {
    icon: sectionIcons.condition,
    title: texts.conditions,
    text: texts.conditionsComing,
  });
  const reminders = placeholderModule(services, 'reminders', {
    icon: sectionIcons.reminders,
    title: texts.reminders,
    text: texts.remindersComing,
  });
  services.moduleService.register('condition', condition);
  services.moduleService.register('reminders', reminders);
  services.payloadTypes.register('treatmentReminder', { process: () => reminders.refresh?.(), section: 'reminders' });
  registerVitals(services);
  // These have no section of their own: their screens open from the conditions and the profile.
  for (const name of ['treatment', 'reports']) services.moduleService.register(name, {});
}
