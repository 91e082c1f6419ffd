import { config } from '../../config';
import type { NativeShell } from '../../platform/native-shell';
import type { ShellServices } from '../services';
import { callHook } from './call-hook';

type Needs = Pick<ShellServices, 'firstRun' | 'nativeShell' | 'reports' | 'serviceHooks'>;

/** Runs once the phone's plugins are there. */
export function onDeviceReady(services: Needs): void {
  const { firstRun, nativeShell, reports } = services;
  startAttribution(nativeShell).catch((error) => reports.trackError(error));
  nativeShell.showStatusBar();
  void callHook(services, 'onDeviceReady');
  firstRun.onDeviceReady();
}

async function startAttribution({ device, startAttribution }: NativeShell): Promise<void> {
  const isAndroid = device.system === 'android';
  const { android, ios } = config.featuresConfig.appsFlyer;
  const { waitForATTUserAuthorization, ...iosOptions } = ios;
  // Only this version of the system asks the user and makes the partner wait.
  const options = isAndroid ? android : device.majorVersion === 14 ? ios : iosOptions;
  if (options.devKey) await startAttribution(options);
}
