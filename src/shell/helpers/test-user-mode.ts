import { config } from '../../config';

/** Returns whether an automated test uses the page. The sign-in page then fills in values. Always false in
 *  production. */
export const isTestUserMode = (isNativeShell: boolean): boolean =>
  !isNativeShell && config.vemoraEnvironment !== 'production' && location.href.includes('e2e=true');
