import type { Services } from '../shell/services';
import { ConditionModule } from './conditions/condition-module';
import { ConditionRecords } from './conditions/condition-records';
import { ConditionCreatorViews } from './conditions/creator/views';
import { TreatmentModule } from './treatments/treatment-module';
import { TreatmentRecords } from './treatments/treatment-records';
import {
  MedicineInfoViews,
  MedicineInteractionViews,
  TreatmentCreatorViews,
  TreatmentItemViews,
} from './treatments/views';

export function createRecordServices(services: Services): void {
  services.conditionRecords = new ConditionRecords(services);
  services.viewService.registerViews(Object.values(ConditionCreatorViews));
  services.moduleService.register('condition', new ConditionModule(services));
  services.treatmentRecords = new TreatmentRecords(services);
  for (const views of [TreatmentItemViews, TreatmentCreatorViews, MedicineInfoViews, MedicineInteractionViews])
    services.viewService.registerViews(Object.values(views));
  services.moduleService.register('treatment', new TreatmentModule(services));
}
