import type { Services } from '../../shell/services';
import type { BotPurpose } from './bot-run';
import type { BotViewModel } from './bot-view-model';

/** Creates a symptom checker. Its code is loaded at the first use (lazy loading). */
export async function makeChecker(services: Services, purpose?: BotPurpose): Promise<BotViewModel> {
  const [{ BotViewModel }] = await Promise.all([
    import('./bot-view-model'),
    services.featureParts.ready('assistant'),
    services.featureParts.ready('records'),
  ]);
  return new BotViewModel(services, purpose);
}
