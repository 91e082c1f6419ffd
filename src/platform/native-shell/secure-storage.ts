import { plugins, type SecureStoragePlugin } from './plugins';

/** Texts that the phone keeps in its own protected place. */
export interface SecureStorage {
  read(key: string): Promise<string | undefined>;
  write(key: string, value: string): Promise<void>;
}

/** Rejects when the phone has none, as one without a screen lock. */
export function openSecureStorage(): Promise<SecureStorage | undefined> {
  return new Promise((resolve, reject) => {
    const Plugin = plugins.cordova?.plugins?.SecureStorage;
    if (!Plugin) return resolve(undefined);
    const plugin: SecureStoragePlugin = new Plugin(() => resolve(adapt(plugin)), reject, 'vemora');
  });
}

const adapt = (plugin: SecureStoragePlugin): SecureStorage => ({
  // The plugin fails for a key that it doesn't hold.
  read: (key) => new Promise((resolve) => plugin.get(resolve, () => resolve(undefined), key)),
  write: (key, value) => new Promise((resolve, reject) => plugin.set(() => resolve(), reject, key, value)),
});
