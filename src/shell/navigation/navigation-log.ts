import { config } from '../../config';
import type { AddressHistory } from '../../toolkit';

/** Writes each step through the history to the console, once somebody sets `debugVemoNavigation` on the page. */
export function logNavigation(step: string, text: string): void {
  if (!config.debugVemoNavigation) return;
  const now = new Date();
  const time = `${now.toTimeString().slice(0, 8)}:${String(now.getMilliseconds()).padStart(3, '0')}`;
  console.log(`[${time}] ${step}) ${text}`);
}

/** Also writes what the browser's history is asked to do. */
export function logHistory(history: AddressHistory): void {
  // Its steps are own fields.
  for (const owner of [history, history.adapter] as unknown as Record<string, unknown>[])
    for (const [name, step] of Object.entries(owner))
      if (typeof step === 'function')
        owner[name] = (...args: unknown[]) => {
          logNavigation(name, `${JSON.stringify(args)}, hash: ${location.hash}`);
          return step(...args);
        };
}
