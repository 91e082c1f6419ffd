import { config } from '../../config';
import type { AddressHistory } from '../../toolkit';

/** Logs a step of the navigation in the console, if `debugVemoNavigation` is set on the page. */
export function logNavigation(step: string, text: string): void {
  if (!config.debugVemoNavigation) return;
  const now = new Date();
  const time = `${now.toTimeString().slice(0, 8)}:${String(now.getMilliseconds()).padStart(3, '0')}`;
  console.log(`[${time}] ${step}) ${text}`);
}

/** Logs each call of a function of `history` or `history.adapter`, if `debugVemoNavigation` is set on the page. */
export function logHistory(history: AddressHistory): void {
  // `Object.entries` finds the functions because they are fields of the two objects, not methods of a class.
  for (const owner of [history, history.adapter] as unknown as Record<string, unknown>[])
    for (const [name, step] of Object.entries(owner))
      if (typeof step === 'function')
        owner[name] = (...args: unknown[]) => {
          logNavigation(name, `${JSON.stringify(args)}, hash: ${location.hash}`);
          return step(...args);
        };
}
