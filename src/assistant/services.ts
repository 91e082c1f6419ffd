/*
 * Creates services of the assistant and stores them on the shared `Services` object, from which
 * other code takes them. The declaration below extends that interface, so that the type checker
 * accepts the two form services.
 */
import type { Services } from '../shell/services';
import { CommonLabTestList } from './checker/labs/lab-tests';
import { MedicalFormResultService } from './forms/result/medical-form-result-service';
import { StandaloneMedicalFormService } from './forms/standalone-medical-form-service';

declare module '../shell/services' {
  interface Services {
    medicalFormResultService: MedicalFormResultService;
    standaloneMedicalFormService: StandaloneMedicalFormService;
  }
}

export function createAssistantServices(services: Services): void {
  services.commonLabTests = new CommonLabTestList(services);
  services.medicalFormResultService = new MedicalFormResultService(services);
  services.standaloneMedicalFormService = new StandaloneMedicalFormService(services);
}
