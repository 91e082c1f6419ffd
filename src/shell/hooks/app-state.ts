import { ObservableObject } from '../../toolkit';

interface AppStateEvents {
  /** The application has started, or is back in front with fresh user data: time to read what is new. */
  running: object;
  /** It is no longer in front. */
  paused: object;
  /** It is back in front, and the user data is being read: "running" or "offline" follows. */
  resuming: object;
  offline: object;
  /** The phone can be asked for permissions, such as those of its health data. Comes again and again. */
  permissions: object;
}

/** Whether the user has the application before them. Features listen to keep what they show up to date. */
export class AppState extends ObservableObject<AppStateEvents> {
  isRunning = false;
}
