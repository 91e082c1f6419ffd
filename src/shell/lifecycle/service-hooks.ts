import type { TabStrip } from '../../toolkit';
import type { PushPayload } from '../notifications/payloads';
import type { UserData } from '../user/user-data';

/** What an edition of the application does at the points of the page's life. Each member is called when the point is
 *  reached, through this object; an edition leaves out what it doesn't need. None may hold up the page by failing: a
 *  failure is reported and the page goes on. */
export interface ServiceHooks {
  /** Lists that are loaded with the start: the name of each, which is also its name in `dates` of the user data and in
   *  the cache, and the entity service that answers it. */
  readonly preloadedEntities?: Readonly<Record<string, string>>;

  /** Starts all preloads. Called often; only the first call does something. */
  preloadInitialData?(): void;
  /** Loads one list again: the server has newer records. */
  preloadData?(listName: string, entityName: string): void;

  /** Copies the edition's own values of fresh user data to the user and to `storage`. */
  loadVemoData?(userData: UserData, storage: Storage): void;
  /** Reads them back when the page starts without the server. */
  getConfigFromCache?(storage: Storage): void;

  /** Adds tabs before the application starts. Both promises are pending when it is called. */
  onTabStripInit?(tabStrip: TabStrip, initPromise: Promise<void>, modulesLoaded: Promise<void>): Promise<void>;
  /** The user, all modules and all tabs are there: the application starts running. Resolves when the first links and
   *  requests have been looked at, whatever they asked for; the start overlay may wait for it. */
  onAppInitialize?(): void | Promise<void>;

  /** The page comes to the front again: the user data is being read. */
  onPrepareResumeApp?(): void;
  /** It was read, and the user is the same: the application runs again. */
  onResumeApp?(): void;
  /** It couldn't be read: the application stays as it was and does not run. This is tried again once the page is online. */
  onResumeAppOffline?(): void;
  /** The page is no longer in front: the application stops running. */
  onPauseApp?(): void;

  /** Takes a notification, by whatever way it has come. */
  processNotification(payload: PushPayload): void;

  /** The native shell's plugins can be used: push notifications and links may be set up. */
  onDeviceReady?(): void;
  /** Asks for the edition's permissions, such as the phone's health data. Called at each start of a section. */
  requestPermissions?(): void;
}
