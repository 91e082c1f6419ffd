import type { Permission } from './permissions';

/** Global objects of the phone's plugins. Browsers have none, and a clinic's phone application may lack some. */
export interface Plugins {
  cordova?: {
    InAppBrowser?: { open(address: string, target: string, options?: string): InAppWindow };
    plugins?: {
      SecureStorage?: new (ready: () => void, failed: Failed, name: string) => SecureStoragePlugin;
      SignInWithApple?: {
        signin(options: { requestedScopes: number[] }, done: (answer: AppleAnswer) => void, failed: Failed): void;
      };
      clipboard?: { copy(text: string, done: () => void, failed: Failed): void };
      permissions?: PermissionsPlugin;
      /** iOS only */
      audioroute?: { overrideOutput(output: 'speaker' | 'default', done: () => void, failed: Failed): void };
    };
  };
  StatusBar?: { show(): void; hide(): void; styleDefault(): void; backgroundColorByHexString(color: string): void };
  Keyboard?: { isVisible: boolean };
  audioinput?: {
    checkMicrophonePermission(done: (isAllowed: boolean) => void): void;
    getMicrophonePermission(done: (isAllowed: boolean) => void): void;
    start(options: { bufferSize: number }): void;
    stop(): void;
  };
  universalLinks?: { subscribe(event: string, handler: (link: AppLink) => void): void };
  PushNotification?: {
    init(options: PushOptions): PushConnection;
    createChannel(done: () => void, failed: Failed, channel: PushChannel): void;
  };
  plugins?: {
    NativeAudio?: {
      preloadSimple(id: string, file: string, done: () => void, failed: Failed): void;
      play(id: string): void;
      stop(id: string): void;
      unload(id: string): void;
    };
    insomnia?: { keepAwake(): void; allowSleepAgain(): void };
    appsFlyer?: { initSdk(options: object, done: () => void, failed: Failed): void };
    googleplus?: {
      login(options: GoogleOptions, done: (answer: GoogleAnswer) => void, failed: Failed): void;
      logout(done: () => void, failed: Failed): void;
    };
    /** iOS only */
    healthkit?: HealthPlugin;
  };
  facebookConnectPlugin?: {
    login(permissions: string[], done: (answer: FacebookAnswer) => void, failed: Failed): void;
  };
}

export interface NavigatorPlugins {
  notification?: {
    alert(message: string, closed: () => void, title?: string, button?: string): void;
    confirm(message: string, answered: (button: number) => void, title?: string, buttons?: string[]): void;
  };
  globalization?: { getPreferredLanguage(done: (language: { value: string }) => void, failed: Failed): void };
  connection?: { type?: string };
  /** Android only */
  app?: { exitApp(): void };
}

export type Failed = (error: unknown) => void;

interface HealthMeasure {
  requestReadPermission: boolean;
  unit: string;
  amount: number;
  date: Date;
}

interface HealthSample<Moment> {
  startDate: Moment;
  endDate: Moment;
  sampleType: string;
  unit: string;
  amount: number;
}

/** Latest value of one kind of measurement. The type of the dates depends on the version of the plugin, and they may be
 *  missing. */
export interface HealthNews {
  quantity?: number;
  startDate?: Date | string | number;
  endDate?: Date | string | number;
}

interface HealthPlugin {
  available(done: (isAvailable: boolean) => void, failed: Failed): void;
  requestAuthorization(types: { readTypes: string[]; writeTypes: string[] }, done: () => void, failed: Failed): void;
  monitorSampleType(
    options: { sampleType: string; unit: string },
    changed: (sample?: HealthNews) => void,
    failed: Failed,
  ): void;
  saveWeight(measure: HealthMeasure, done: () => void, failed: Failed): void;
  saveHeight(measure: HealthMeasure, done: () => void, failed: Failed): void;
  saveQuantitySample(sample: HealthSample<Date>, done: () => void, failed: Failed): void;
  /** The dates in `samples` are seconds since 1970, unlike `startDate` and `endDate` of the correlation itself. */
  saveCorrelation(
    correlation: { startDate: Date; endDate: Date; correlationType: string; samples: HealthSample<number>[] },
    done: () => void,
    failed: Failed,
  ): void;
}

/** Plugin for Android's permissions. Fields such as `CAMERA` contain the names that Android uses for the
 *  permissions. */
interface PermissionsPlugin extends Record<Permission, string> {
  checkPermission(name: string, done: (status: { hasPermission: boolean }) => void, failed: Failed): void;
  requestPermissions(names: string[], done: (status: { hasPermission: boolean }) => void, failed: Failed): void;
}

export interface SecureStoragePlugin {
  get(done: (value: string) => void, failed: Failed, key: string): void;
  set(done: () => void, failed: Failed, key: string, value: string): void;
}

/** Browser window inside the application. */
export interface InAppWindow {
  addEventListener(event: string, handler: (event: { url?: string; message?: string }) => void): void;
  executeScript(script: { code: string }): void;
  close(): void;
}

export interface GoogleOptions {
  /** id of our service at Google, for which the token is issued */
  webClientId: string;
  offline: boolean;
}

export interface GoogleAnswer {
  idToken: string;
}

export interface AppleAnswer {
  identityToken: string;
  /** Name and e-mail come with the first sign-in only. */
  fullName?: { givenName?: string; familyName?: string };
  email?: string;
}

export interface FacebookAnswer {
  status?: string;
  authResponse?: { accessToken?: string };
}

/** Deep link: a link to the service's site that the phone has opened in the application. */
export interface AppLink {
  path: string;
  params: Record<string, string>;
}

export interface PushChannel {
  id: string;
  description: string;
  importance: number;
  visibility: number;
}

interface PushAction {
  callback: string;
  title: string;
  foreground: boolean;
  destructive: boolean;
}

export interface PushOptions {
  android?: { icon: string; iconColor: string };
  ios?: {
    alert: boolean;
    badge: boolean;
    sound: boolean;
    categories: Record<string, { yes: PushAction; no: PushAction }>;
  };
}

export interface PushNotice {
  /** payload that the server has sent with the notification */
  additionalData: object;
}

export interface PushConnection {
  on(event: 'registration', handler: (registration: { registrationId: string }) => void): void;
  on(event: 'error', handler: (error: { message?: string }) => void): void;
  /** `event`: "notification", or the `callback` of the action that the user has pressed in a notification */
  on(event: string, handler: (notice: PushNotice | [PushNotice]) => void): void;
  setApplicationIconBadgeNumber(done: () => void, failed: Failed, count: number): void;
}

/** Global objects of the plugins. Read a plugin only when you use it, because plugins are added some time after the
 *  page has started. */
export const plugins = globalThis as unknown as Plugins;
export const navigatorPlugins = (): NavigatorPlugins => navigator as unknown as NavigatorPlugins;
