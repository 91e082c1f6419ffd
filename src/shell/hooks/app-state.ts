import { ObservableObject } from '../../toolkit';

interface AppStateEvents {
  /** The application has started, is back in front or has its connection again, with fresh user data: time to read what
   *  is new. The module of the current section needn't listen: its `refresh` is called next. */
  running: object;
  /** It is no longer in front. */
  paused: object;
  /** It is back in front, and the user data is being read: "running" or "offline" follows. */
  resuming: object;
  offline: object;
  /** The service may answer, but its news don't reach the page: whoever waits for them has to ask. Comes again and again. */
  unheard: object;
  /** The phone can be asked for permissions, such as those of its health data. Comes again and again. */
  permissions: object;
}

/** Whether the user has the application before them. Features listen to keep what they show up to date. */
export class AppState extends ObservableObject<AppStateEvents> {
  isRunning = false;
}
