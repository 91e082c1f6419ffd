import type { ShellServices } from '../services';
import { DeviceStorage } from '../storage/device-storage';
import { callHook } from './call-hook';

type Needs = Pick<ShellServices, 'nativeShell' | 'page' | 'reports' | 'serviceHooks' | 'user'>;

/** Reports new installations, and asks for the device's permissions. */
export class FirstRun {
  readonly #items = new DeviceStorage(() => this.services.page.storage);
  /** Keys that `#isFirstTime` has checked since the page was opened. Needed on devices that can't store the keys. */
  readonly #done = new Set<string>();
  #isDeviceReady = false;

  constructor(private readonly services: Needs) {}

  onSectionStart(): void {
    const { nativeShell, reports, user } = this.services;
    if (user.isAnonymous && this.#isFirstTime(`${user.id}_anonymousMessageDisabled`)) return;
    const isNew = this.#isFirstTime('swipeMessageDisabled');
    if (isNew) reports.trackEvent('init', 'INSTALL');
    if (!isNew || nativeShell.device.system !== 'android') this.requestPermissions();
  }

  /** Does nothing before `onDeviceReady`, which asks for the permissions itself. */
  requestPermissions(): void {
    if (this.#isDeviceReady) void callHook(this.services, 'requestPermissions');
  }

  onDeviceReady(): void {
    this.#isDeviceReady = true;
    this.requestPermissions();
  }

  #isFirstTime(key: string): boolean {
    if (this.#done.has(key)) return false;
    this.#done.add(key);
    if (this.#items.getItem(key)) return false;
    this.#items.setItem(key, 'true');
    return true;
  }
}
