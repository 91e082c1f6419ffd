import type { ShellServices } from '../services';
import { DeviceStorage } from '../storage/device-storage';
import { callHook } from './call-hook';

type Needs = Pick<ShellServices, 'nativeShell' | 'page' | 'reports' | 'serviceHooks' | 'user'>;

/** Counts the installation, and asks for the device's permissions whenever a section starts. Who has just arrived is
 *  left alone the first time. */
export class FirstRun {
  readonly #items = new DeviceStorage(() => this.services.page.storage);
  /** A device that keeps nothing still knows it for this page. */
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

  /** Nothing before the device is ready, which asks then. A browser never gets ready. */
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
