import type { NavigatorPlugins, Plugins, SecureStoragePlugin } from '../../../src/platform/native-shell/plugins';

const RATE = 44_100;
const SAMPLES = 4096;

let hearing: ReturnType<typeof setInterval>;

type Device = 'camera' | 'microphone';

/** devices that the phone's user doesn't allow the application to use */
let refused: readonly Device[] = [];

/** Refuses access to these devices from now on, and allows it to all others. */
export function refuse(...devices: Device[]): void {
  refused = devices;
}

const isAllowed = (device: Device) => !refused.includes(device);

const media = globalThis.navigator.mediaDevices;
const openMedia = media?.getUserMedia.bind(media);
if (media)
  media.getUserMedia = async (wanted = {}) => {
    if ((wanted.audio && !isAllowed('microphone')) || (wanted.video && !isAllowed('camera')))
      throw new DOMException('The user has refused it', 'NotAllowedError');
    return openMedia(wanted);
  };

/** Simulated microphone, which records a tone. */
export const audioinput: Plugins['audioinput'] = {
  checkMicrophonePermission: (done) => done(isAllowed('microphone')),
  getMicrophonePermission: (done) => done(isAllowed('microphone')),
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

const hasPermissions = (names: string[]) =>
  names.every((name) => isAllowed(name === permissions.CAMERA ? 'camera' : 'microphone'));

export const permissions = {
  CAMERA: 'android.permission.CAMERA',
  RECORD_AUDIO: 'android.permission.RECORD_AUDIO',
  MODIFY_AUDIO_SETTINGS: 'android.permission.MODIFY_AUDIO_SETTINGS',
  checkPermission: (name: string, done: (status: { hasPermission: boolean }) => void) =>
    done({ hasPermission: hasPermissions([name]) }),
  requestPermissions: (names: string[], done: (status: { hasPermission: boolean }) => void) =>
    done({ hasPermission: hasPermissions(names) }),
};

interface Account {
  token: string;
  email: string;
  name: { firstName: string; lastName: string };
}

/** Resolves with the account that the phone's user has at a provider. */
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
