import type { Services } from '../shell/services';
import { ConditionModule } from './conditions/condition-module';
import { ConditionRecords } from './conditions/condition-records';
import { ConditionCreatorViews } from './conditions/creator/views';

export function createRecordServices(services: Services): void {
  services.conditionRecords = new ConditionRecords(services);
  services.viewService.registerViews(Object.values(ConditionCreatorViews));
  services.moduleService.register('condition', new ConditionModule(services));
}
