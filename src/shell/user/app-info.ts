import type { ShellServices } from '../services';
import { localItems } from '../storage/device-storage';
import { stored } from '../storage/keys';

/** Gives clinics' scripts the version numbers that the service sends with the user data. They are the versions of the
 *  service's own data, not of the application. The application itself doesn't read them. */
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
