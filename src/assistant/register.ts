import type { Services } from '../shell/services';
import { assistantViews } from './views';

export function registerAssistant({ viewService }: Services): void {
  viewService.registerViews(assistantViews);
}
