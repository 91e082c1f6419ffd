import type { TabStrip } from '../../toolkit';
import type { PushPayload } from '../notifications/payloads';
import type { UserData } from '../user/user-data';

/** Lifecycle hooks: functions that are called at certain moments, such as the return to the foreground. The application
 *  implements only those that it needs. If a hook fails, the error is reported and the page goes on. */
export interface ServiceHooks {
  /** Lists that are loaded at the start. Each key is the name of a list in `user.dates` and in the cache. The value is
   *  the name of the entity service that reads the list. */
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
  /** Called when the user, all modules and all tabs are ready. The application runs from then on. Resolves when the
   *  notifications and links that arrived during the start are handled, because the start overlay may wait for that. */
  onAppInitialize?(): void | Promise<void>;

  /** Called when the page returns to the foreground, while the user data is being read. */
  onPrepareResumeApp?(): void;
  /** Called when the user data was read again and may have changed, for example after a return to the foreground or a
   *  lost connection. The user is still the same. From then on the application runs again, if it was paused. */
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
  /** Asks for the phone's permissions that the application needs, such as access to health data. Called when the
   *  phone's plugins are ready, and usually each time a section opens after that. */
  requestPermissions?(): void;
}
