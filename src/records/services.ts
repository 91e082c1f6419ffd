import type { Services } from '../shell/services';
import { ConditionModule } from './conditions/condition-module';
import { ConditionRecords } from './conditions/condition-records';

export function createRecordServices(services: Services): void {
  services.conditionRecords = new ConditionRecords(services);
  services.moduleService.register('condition', new ConditionModule(services));
}
