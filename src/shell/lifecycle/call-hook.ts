import type { ShellServices } from '../services';
import type { ServiceHooks } from './service-hooks';

type HookName = {
  [Name in keyof ServiceHooks]-?: NonNullable<ServiceHooks[Name]> extends (...args: never[]) => unknown ? Name : never;
}[keyof ServiceHooks];

/** Calls a lifecycle hook. If it fails, the error is reported and the page goes on. */
export async function callHook<Name extends HookName>(
  { reports, serviceHooks }: Pick<ShellServices, 'reports' | 'serviceHooks'>,
  name: Name,
  ...args: Parameters<NonNullable<ServiceHooks[Name]>>
): Promise<void> {
  try {
    await (serviceHooks[name] as ((...args: unknown[]) => unknown) | undefined)?.call(serviceHooks, ...args);
  } catch (error) {
    reports.trackError(error);
  }
}
