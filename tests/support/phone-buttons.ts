import type { PhoneSystem } from '../../service/phone/site';
import { phones } from './addresses';
import type { Control } from './control';
import type { Tab } from './engines/tab';

/** Actions of the simulated phone. They are defined in `service/phone/bridge/start.ts`. */
type Button = 'pressBack' | 'leave' | 'comeBack' | 'pressNotice' | 'startWithNotice' | 'openLink';

export const onPhone = (tab: Pick<Tab, 'evaluate'>, button: Button, ...values: unknown[]): Promise<void> =>
  tab.evaluate(
    ([name, args]) =>
      void (window as unknown as { phone: Record<string, (...args: unknown[]) => void> }).phone[name]!(...args),
    [button, values] as const,
  );

/** Opens the phone's application for a patient who has signed in with an earlier version of it. */
export async function startOnPhone(tab: Pick<Tab, 'evaluate' | 'goto'>, system: PhoneSystem, { patient }: Control) {
  await tab.goto(`${phones[system]}icons/icon.svg`);
  await tab.evaluate(({ session, securityKey }) => {
    Object.assign(localStorage, {
      vemoIsSocialUser: 'true',
      sessionCookie: session,
      securityKey: JSON.stringify(securityKey),
      provider: 'amazon',
    });
  }, patient);
  await tab.goto(phones[system]);
}
