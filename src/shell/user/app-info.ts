import type { ShellServices } from '../services';
import { localItems } from '../storage/device-storage';
import { stored } from '../storage/keys';

/** Version numbers of data that can change without a new version of the application. The service sends them with the
 *  user data. They are here for scripts of clinics: the application itself doesn't read them. */
export class AppInfo {
  constructor(private readonly services: Pick<ShellServices, 'reports'>) {}

  getAppInfo(): { versions?: Record<string, string> } | null {
    try {
      return JSON.parse(localItems.getItem(stored.appInfo.key) ?? 'null');
    } catch (error) {
      this.services.reports.trackError(`Cannot parse appInfo: ${error}`);
      return null;
    }
  }

  getVersion(name: string): string | null {
    return this.getAppInfo()?.versions?.[name] ?? null;
  }
}
