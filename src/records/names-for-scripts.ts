/*
 * Publishes the shared base classes and helpers of the records under public names, then lets each
 * area, from conditions to vital signs, add its own from the same `services`.
 */
import type { Services } from '../shell/services';
import { publishConditionNames } from './conditions/names-for-scripts';
import { BaseItemViewModel } from './core/base-item-view-model';
import { createEntityModuleBase } from './core/entity-module-base';
import { createDateManager } from './core/names-for-scripts';
import { publishReminderNames } from './reminders/names-for-scripts';
import { publishReportNames } from './reports/names-for-scripts';
import { publishTreatmentNames } from './treatments/names-for-scripts';
import { publishVitalNames } from './vitals/names-for-scripts';

/** Adds functions and classes of the health records that only a clinic's scripts use. */
export function publishForScripts(services: Services): void {
  services.publicNames.ofCore({
    BaseItemViewModel,
    entityDateManager: createDateManager(services),
    entityModuleBase: createEntityModuleBase(services),
  });
  publishConditionNames(services);
  publishTreatmentNames(services);
  // Needs the module `reminders` to be available already, and wraps `reminderService.answer`, so a
  // second call would wrap the wrapper.
  publishReminderNames(services);
  publishReportNames(services);
  publishVitalNames(services);
}
