import type { Services } from '../shell/services';
import { assistantViews } from './views';

export function registerAssistant({ featureParts, threadExtensions, viewService }: Services): void {
  featureParts.add('assistant', {
    needs: ['documents', 'messages', 'profile'],
    load: async () => (await import('./services')).createAssistantServices,
  });
  viewService.registerViews(assistantViews);
  threadExtensions.add('assistantService', async () => (await import('./thread/extension')).assistantExtension);
  threadExtensions.add('medicalFormService', async () => (await import('./forms/conversation/extension')).medicalForms);
}
