import { ObservableObject } from '../../toolkit';

interface AppStateEvents {
  /** Raised when the application has started. Also raised each time that the user data (`User`) was read again and may
   *  have changed, for example after a return to the foreground or a lost connection. Features then read their own data
   *  again, such as messages. The user data is up to date by then, except after a start without a connection. The
   *  module of the open section needn't listen, because its `refresh` is called next. */
  running: object;
  /** raised when the application goes to the background */
  paused: object;
  /** Raised on the return to the foreground, while the user data is being read. "running" or "offline" is raised
   *  next. */
  resuming: object;
  offline: object;
  /** Raised repeatedly while the page can't receive events from the service. Features that otherwise wait for such
   *  events then request their data. */
  unheard: object;
  /** Raised when features may ask the user for the phone's permissions, such as access to health data. */
  permissions: object;
}

/** Tells whether the application is running: it has started, is in the foreground, and has read the user data since its
 *  last return. Features listen to its events to keep their data up to date. */
export class AppState extends ObservableObject<AppStateEvents> {
  isRunning = false;
}
