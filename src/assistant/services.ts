import type { Services } from '../shell/services';
import { MedicalFormResultService } from './forms/result/medical-form-result-service';
import { StandaloneMedicalFormService } from './forms/standalone-medical-form-service';

declare module '../shell/services' {
  interface Services {
    medicalFormResultService: MedicalFormResultService;
    standaloneMedicalFormService: StandaloneMedicalFormService;
  }
}

export function createAssistantServices(services: Services): void {
  services.medicalFormResultService = new MedicalFormResultService(services);
  services.standaloneMedicalFormService = new StandaloneMedicalFormService(services);
}
