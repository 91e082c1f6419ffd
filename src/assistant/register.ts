import type { Services } from '../shell/services';
import { SymptomChecker } from './checker/symptom-checker';
import { assistantViews } from './views';

export function registerAssistant(services: Services): void {
  const { featureParts, threadExtensions, viewService } = services;
  featureParts.add('assistant', {
    needs: ['documents', 'messages', 'profile'],
    load: async () => (await import('./services')).createAssistantServices,
  });
  viewService.registerViews(assistantViews);
  services.symptomChecker = new SymptomChecker(services);
  threadExtensions.add('assistantService', async () => (await import('./thread/extension')).assistantExtension);
  threadExtensions.add('medicalFormService', async () => (await import('./forms/conversation/extension')).medicalForms);
}
