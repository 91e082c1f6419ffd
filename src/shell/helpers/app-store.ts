import { config } from '../../config';
import type { Device } from '../../platform/native-shell';

/** Where the phone finds its application. */
export const getAppStoreLink = ({ system }: Device): string =>
  system === 'ios' ? config.clientConfig.appAppleUrl : config.clientConfig.appAndroidUrl;
