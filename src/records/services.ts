import type { Services } from '../shell/services';
import { ConditionModule } from './conditions/condition-module';
import { ConditionRecords } from './conditions/condition-records';
import { ConditionCreatorViews } from './conditions/creator/views';
import { MedicalInformation } from './conditions/info/medical-information';
import { ConditionInfoViews, ConditionNoteViews, SymptomEditViews } from './conditions/views';

export function createRecordServices(services: Services): void {
  services.conditionRecords = new ConditionRecords(services);
  services.medicalInformation = new MedicalInformation(services);
  services.viewService.registerViews(
    [ConditionCreatorViews, SymptomEditViews, ConditionNoteViews, ConditionInfoViews].flatMap(Object.values),
  );
  services.moduleService.register('condition', new ConditionModule(services));
}
