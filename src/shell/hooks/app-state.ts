import { ObservableObject } from '../../toolkit';

interface AppStateEvents {
  /** Raised after the start, and whenever data may have changed on the service. Features then read their data again. */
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

export class AppState extends ObservableObject<AppStateEvents> {
  /** false during the start, in the background, and after the return until the user data has been read */
  isRunning = false;
}
