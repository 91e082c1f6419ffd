import type { Permission } from './permissions';

/** What the installed plugins put on the page, as their documentation gives it, and only what we use of them. Each may
 *  be missing: a browser has none, and an edition's shell may leave some out. */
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
      /** iOS */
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
    /** iOS */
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
  /** Android */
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

/** What became the newest of its type. Not every version dates it, nor in the same form. */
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
  /** The moments of its samples are seconds since 1970. */
  saveCorrelation(
    correlation: { startDate: Date; endDate: Date; correlationType: string; samples: HealthSample<number>[] },
    done: () => void,
    failed: Failed,
  ): void;
}

/** It names each permission by a text of Android's own. */
interface PermissionsPlugin extends Record<Permission, string> {
  checkPermission(name: string, done: (status: { hasPermission: boolean }) => void, failed: Failed): void;
  requestPermissions(names: string[], done: (status: { hasPermission: boolean }) => void, failed: Failed): void;
}

export interface SecureStoragePlugin {
  get(done: (value: string) => void, failed: Failed, key: string): void;
  set(done: () => void, failed: Failed, key: string, value: string): void;
}

/** A browser window inside the application. */
export interface InAppWindow {
  addEventListener(event: string, handler: (event: { url?: string; message?: string }) => void): void;
  executeScript(script: { code: string }): void;
  close(): void;
}

export interface GoogleOptions {
  /** the service's own application at Google: the token is made out to it */
  webClientId: string;
  offline: boolean;
}

export interface GoogleAnswer {
  idToken: string;
}

export interface AppleAnswer {
  identityToken: string;
  /** told at the first sign-in only, as the e-mail */
  fullName?: { givenName?: string; familyName?: string };
  email?: string;
}

export interface FacebookAnswer {
  status?: string;
  authResponse?: { accessToken?: string };
}

/** A link of the service's site that the phone opened with the application. */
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
  /** what the server sent with the notification */
  additionalData: object;
}

export interface PushConnection {
  on(event: 'registration', handler: (registration: { registrationId: string }) => void): void;
  on(event: 'error', handler: (error: { message?: string }) => void): void;
  /** "notification", or the callback of an action */
  on(event: string, handler: (notice: PushNotice | [PushNotice]) => void): void;
  setApplicationIconBadgeNumber(done: () => void, failed: Failed, count: number): void;
}

/** Read a plugin when it is used: the shell adds them some time after the page started. */
export const plugins = globalThis as unknown as Plugins;
export const navigatorPlugins = (): NavigatorPlugins => navigator as unknown as NavigatorPlugins;
