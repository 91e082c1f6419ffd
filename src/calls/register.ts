import type { Services } from '../shell/services';

export function registerCalls(_services: Services): void {
  // Nothing of it starts with the page.
}
