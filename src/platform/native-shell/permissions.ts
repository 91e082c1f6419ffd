import { plugins } from './plugins';

export type Permission = 'RECORD_AUDIO' | 'MODIFY_AUDIO_SETTINGS' | 'CAMERA';

/** Android's permissions, for which the user is asked while the application runs. */
export interface Permissions {
  /** Resolves with whether the permission was given. Rejects if the phone can't tell. */
  has(permission: Permission): Promise<boolean>;
  /** Asks the user for several permissions in one request, and resolves with whether all were given. */
  request(permissions: Permission[]): Promise<boolean>;
}

export const shellPermissions: Permissions = {
  has: (permission) =>
    new Promise((resolve, reject) => {
      const plugin = installed();
      plugin.checkPermission(plugin[permission], ({ hasPermission }) => resolve(hasPermission), reject);
    }),
  request: (permissions) =>
    new Promise((resolve, reject) => {
      const plugin = installed();
      const names = permissions.map((permission) => plugin[permission]);
      plugin.requestPermissions(names, ({ hasPermission }) => resolve(hasPermission), reject);
    }),
};

function installed() {
  const plugin = plugins.cordova?.plugins?.permissions;
  if (!plugin) throw new Error("The phone's application has no plugin for permissions");
  return plugin;
}
