import { config } from '../../config';
import type { Device } from '../../platform/native-shell';

/** Returns the address of the phone's application in its store. */
export const getAppStoreLink = ({ system }: Device): string =>
  system === 'ios' ? config.clientConfig.appAppleUrl : config.clientConfig.appAndroidUrl;
