/*
 * Creates the archive and the bridge, stores them in the shared services and publishes names for
 * use elsewhere. The order matters: `healthKitBridge` is read back from `services`, so it would be
 * undefined if that happened before the assignment.
 */
import type { Services } from '../../shell/services';
import { consts } from './consts';
import { HealthKitBridge } from './health-store/health-kit-bridge';
import { ValidatorBase } from './validators/validator-base';
import { validators } from './validators/validators';
import { VitalArchive } from './vital-archive';

export function createVitalServices(services: Services): void {
  services.vitalArchive = new VitalArchive(services);
  services.healthKitBridge = new HealthKitBridge(services);
  const { healthKitBridge, publicNames } = services;
  publicNames.ofClient({ healthKitBridge });
  publicNames.ofPage({ $hk: healthKitBridge });
  const vitalsModule = services.moduleService.getModuleByName('vitals');
  publicNames.ofVemo({ vitals: { consts, vitalsModule, validatorBase: ValidatorBase, ...validators } });
}
