/*
 * Creates the services for conditions, treatments and reminders and puts them on the shared
 * `Services` object. It then registers their views and modules. The `viewService`, `moduleService`
 * and `publicNames` must already be there when it is called.
 */
import type { Services } from '../shell/services';
import { ConditionModule } from './conditions/condition-module';
import { ConditionRecords } from './conditions/condition-records';
import { ConditionCreatorViews } from './conditions/creator/views';
import { MedicalInformation } from './conditions/info/medical-information';
import { ConditionInfoViews, ConditionNoteViews, SymptomEditViews } from './conditions/views';
import { ReminderService } from './reminders/reminder-service';
import { RemindersModule } from './reminders/reminders-module';
import { ReminderViews } from './reminders/views';
import { TreatmentModule } from './treatments/treatment-module';
import { TreatmentRecords } from './treatments/treatment-records';
import {
  MedicineInfoViews,
  MedicineInteractionViews,
  TreatmentCreatorViews,
  TreatmentItemViews,
} from './treatments/views';

/**
 * Each entry is an object with views as its values. A new group of views has to be added here to
 * be registered. The views of the reports aren't among them.
 */
const views = [
  ...[ConditionCreatorViews, SymptomEditViews, ConditionNoteViews, ConditionInfoViews],
  ...[TreatmentCreatorViews, TreatmentItemViews, MedicineInfoViews, MedicineInteractionViews, ReminderViews],
];

/**
 * Each constructor gets the same `services` object while it is still being filled. One that reads
 * a service assigned further down would not find it yet, so check the constructors before changing
 * the order.
 */
export function createRecordServices(services: Services): void {
  services.conditionRecords = new ConditionRecords(services);
  services.treatmentRecords = new TreatmentRecords(services);
  services.reminderService = new ReminderService(services);
  services.medicalInformation = new MedicalInformation(services);
  services.viewService.registerViews(views.flatMap(Object.values));
  const treatmentModule = new TreatmentModule(services);
  services.moduleService.register('treatment', treatmentModule);
  services.moduleService.register('reminders', new RemindersModule(services));
  const conditionModule = new ConditionModule(services);
  services.moduleService.register('condition', conditionModule);
  // Passes on the very instances registered above, so that both ways lead to the same state. The
  // module of the reminders isn't passed on.
  services.publicNames.ofVemo({ condition: { conditionModule }, treatment: { treatmentModule } });
}
