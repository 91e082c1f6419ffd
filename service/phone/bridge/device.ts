import type { NavigatorPlugins, Plugins, SecureStoragePlugin } from '../../../src/platform/native-shell/plugins';

const RATE = 44_100;
const SAMPLES = 4096;

let hearing: ReturnType<typeof setInterval>;

/** The microphone hears a tone. */
export const audioinput: Plugins['audioinput'] = {
  checkMicrophonePermission: (done) => done(true),
  getMicrophonePermission: (done) => done(true),
  start() {
    let heard = 0;
    hearing = setInterval(
      () => {
        const data = Array.from({ length: SAMPLES }, (_, index) => 0.4 * Math.sin((heard + index) / 16));
        heard += SAMPLES;
        dispatchEvent(Object.assign(new Event('audioinput'), { data }));
      },
      (1000 * SAMPLES) / RATE,
    );
  },
  stop: () => clearInterval(hearing),
};

const KEPT = 'phone.secure.';

export class SecureStorage implements SecureStoragePlugin {
  constructor(ready: () => void) {
    setTimeout(ready);
  }

  get(done: (value: string) => void, failed: (error: Error) => void, key: string): void {
    const value = localStorage.getItem(KEPT + key);
    if (value === null) failed(new Error('Key not found'));
    else done(value);
  }

  set(done: () => void, _failed: unknown, key: string, value: string): void {
    localStorage.setItem(KEPT + key, value);
    done();
  }
}

/** Everything is allowed. */
export const permissions = {
  CAMERA: 'android.permission.CAMERA',
  RECORD_AUDIO: 'android.permission.RECORD_AUDIO',
  MODIFY_AUDIO_SETTINGS: 'android.permission.MODIFY_AUDIO_SETTINGS',
  checkPermission: (_name: string, done: (status: { hasPermission: boolean }) => void) => done({ hasPermission: true }),
  requestPermissions: (_names: string[], done: (status: { hasPermission: boolean }) => void) =>
    done({ hasPermission: true }),
};

interface Account {
  token: string;
  email: string;
  name: { firstName: string; lastName: string };
}

/** Who the phone's user is there. */
const accountAt = async (provider: string): Promise<Account> => (await fetch(`/accounts/${provider}`)).json();

export const signInPlugins = {
  google: {
    login: (_options: object, done: (answer: { idToken: string }) => void) =>
      void accountAt('google').then(({ token }) => done({ idToken: token })),
    logout: (done: () => void) => done(),
  },
  apple: {
    signin: (_options: object, done: (answer: { identityToken: string; email: string }) => void) =>
      void accountAt('apple').then(({ token, email }) => done({ identityToken: token, email })),
  },
  facebook: {
    login: (_permissions: string[], done: (answer: object) => void) =>
      void accountAt('facebook').then(({ token }) =>
        done({ status: 'connected', authResponse: { accessToken: token } }),
      ),
  },
};

export const connection: NavigatorPlugins['connection'] = {
  get type() {
    return navigator.onLine ? 'wifi' : 'none';
  },
};
