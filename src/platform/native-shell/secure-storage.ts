import { plugins, type SecureStoragePlugin } from './plugins';

/** Adapter of the phone's protected storage, which holds texts. */
export interface SecureStorage {
  read(key: string): Promise<string | undefined>;
  write(key: string, value: string): Promise<void>;
}

/** Opens the phone's protected storage. Resolves with undefined in a browser. Rejects if the phone has no protected
 *  storage, for example without a screen lock. */
export function openSecureStorage(): Promise<SecureStorage | undefined> {
  return new Promise((resolve, reject) => {
    const Plugin = plugins.cordova?.plugins?.SecureStorage;
    if (!Plugin) return resolve(undefined);
    const plugin: SecureStoragePlugin = new Plugin(() => resolve(adapt(plugin)), reject, 'vemora');
  });
}

const adapt = (plugin: SecureStoragePlugin): SecureStorage => ({
  // The plugin reports an error for an unknown key, which only means that there is no value.
  read: (key) => new Promise((resolve) => plugin.get(resolve, () => resolve(undefined), key)),
  write: (key, value) => new Promise((resolve, reject) => plugin.set(() => resolve(), reject, key, value)),
});
