import type { ShellServices } from '../services';
import { DeviceStorage } from '../storage/device-storage';
import { callHook } from './call-hook';

type Needs = Pick<ShellServices, 'nativeShell' | 'page' | 'reports' | 'serviceHooks' | 'user'>;

/** Counts new installations, and asks for the device's permissions at each start of a section. Anonymous users, and new
 *  users on Android, are asked from the second time on. */
export class FirstRun {
  readonly #items = new DeviceStorage(() => this.services.page.storage);
  /** Keys that were seen since the page was opened, for devices that can't store them. */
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

  /** Does nothing until the device is ready, because `onDeviceReady` asks then. In a browser that is never called. */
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
