import { config } from '../../config';

/** A test drives the page: the sign-in page then proposes values. Never with real patients. */
export const isTestUserMode = (isNativeShell: boolean): boolean =>
  !isNativeShell && config.vemoraEnvironment !== 'production' && location.href.includes('e2e=true');
