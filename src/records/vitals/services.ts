import type { Services } from '../../shell/services';
import { consts } from './consts';
import { ValidatorBase } from './validators/validator-base';
import { validators } from './validators/validators';
import { VitalArchive } from './vital-archive';

export function createVitalServices(services: Services): void {
  services.vitalArchive = new VitalArchive(services);
  const vitalsModule = services.moduleService.getModuleByName('vitals');
  services.publicNames.ofVemo({ vitals: { consts, vitalsModule, validatorBase: ValidatorBase, ...validators } });
}
