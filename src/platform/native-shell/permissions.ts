import { plugins } from './plugins';

export type Permission = 'RECORD_AUDIO' | 'MODIFY_AUDIO_SETTINGS' | 'CAMERA';

/** What Android lets the application do. Its users are asked while it runs. */
export interface Permissions {
  /** Rejects when the phone can't say. */
  has(permission: Permission): Promise<boolean>;
  /** Asks for all at once; answers whether all were given. */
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
