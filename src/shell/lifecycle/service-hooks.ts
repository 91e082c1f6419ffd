import type { TabStrip } from '../../toolkit';
import type { PushPayload } from '../notifications/payloads';
import type { UserData } from '../user/user-data';

/** Lifecycle hooks: functions that the application calls, for example while it starts and when it returns to the
 *  foreground. The application brings them itself, but a clinic's script may replace them. If one fails, the error is
 *  reported and the page goes on. */
export interface ServiceHooks {
  /** Lists to load at the start. Key: name in `user.dates` and in the cache. Value: name of the entity service. */
  readonly preloadedEntities?: Readonly<Record<string, string>>;

  /** Loads all lists of `preloadedEntities`. Called often, but only the first call has an effect. */
  preloadInitialData?(): void;
  /** Loads one list again, because the service has newer records. */
  preloadData?(listName: string, entityName: string): void;

  /** Copies some values of new user data to the user and to `storage`, so that a start without the service can use
   *  them. */
  loadVemoData?(userData: UserData, storage: Storage): void;
  /** Restores the values that `loadVemoData` has stored. Called when the page starts and the service can't be
   *  reached. */
  getConfigFromCache?(storage: Storage): void;

  /** Adds tabs before the application starts. `initPromise` resolves when the user is known, and `modulesLoaded` when
   *  the modules of all sections are registered. */
  onTabStripInit?(tabStrip: TabStrip, initPromise: Promise<void>, modulesLoaded: Promise<void>): Promise<void>;
  /** Called at the end of the application's start. Handles the notifications and links that arrived during the start.
   *  The start waits for the returned promise, so the promise must resolve only when they are handled. */
  onAppInitialize?(): void | Promise<void>;

  /** Called when the page returns to the foreground, while the user data is being read. */
  onPrepareResumeApp?(): void;
  /** Called after the page's return to the foreground, and whenever else data may have changed on the service. */
  onResumeApp?(): void;
  /** Called when the user data couldn't be read. If the application was paused, it stays paused until a later read
   *  succeeds. The page tries again once it is online. */
  onResumeAppOffline?(): void;
  /** Called when the page goes to the background. From then on the application is paused. */
  onPauseApp?(): void;

  /** Handles a notification, no matter how it has reached the device. */
  processNotification(payload: PushPayload): void;

  /** Called when the phone's plugins can be used, for example to set up push notifications and links. */
  onDeviceReady?(): void;
  /** Asks for the phone's permissions, such as access to health data. Called when the phone's plugins are loaded, and
   *  again when the user opens a section. */
  requestPermissions?(): void;
}
