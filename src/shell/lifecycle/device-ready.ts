import { config } from '../../config';
import type { NativeShell } from '../../platform/native-shell';
import type { ShellServices } from '../services';
import { callHook } from './call-hook';

type Needs = Pick<ShellServices, 'firstRun' | 'nativeShell' | 'reports' | 'serviceHooks'>;

/** Called once the phone's plugins are loaded. */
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
  // On iOS 14, the plugin waits for the user's permission to track. Whether later versions need that is unknown.
  const options = isAndroid ? android : device.majorVersion === 14 ? ios : iosOptions;
  if (options.devKey) await startAttribution(options);
}
