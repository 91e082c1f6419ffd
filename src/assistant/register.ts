/*
 * Connects the assistant to the application. Views and the symptom checker are registered at once,
 * while the feature's other services and the thread extensions are imported when their loaders are
 * called.
 */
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
  threadExtensions.add(() => import('./thread-extensions'));
}
