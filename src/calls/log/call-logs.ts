import { openRealtimeDatabase, type RealtimeDatabase } from '../../platform/realtime-database';
import type { Services } from '../../shell/services';
import { WebrtcLogger } from './webrtc-logger';

type Needs = Pick<Services, 'reports' | 'user'>;

/** Database for the logs of calls. It is opened only once per page: after a failure there is no other attempt. */
let logDatabase: Promise<RealtimeDatabase | undefined> | undefined;

async function open({ reports, user }: Needs): Promise<RealtimeDatabase | undefined> {
  const configuration = await user.getFeatureFlag('videoLogs');
  // Most deployments have no database for logs.
  if (!configuration) return;
  try {
    return await openRealtimeDatabase(configuration as object, 'videologs');
  } catch (error) {
    reports.trackError(error);
    return;
  }
}

/** Log of one call. Each connection of the call gets a logger of its own. */
export class CallLogs {
  #database?: RealtimeDatabase;
  #isConnected = false;
  #pc?: RTCPeerConnection;
  #end?: () => void;
  #isOver = false;
  /** Logger of the current connection; undefined while the database for logs isn't available. */
  current?: WebrtcLogger;

  constructor(
    services: Needs,
    private readonly facts: { callId: string; userId: string },
  ) {
    logDatabase ??= open(services);
    void logDatabase.then((database) => {
      if (!database || this.#isOver) return;
      this.#database = database;
      // Starts the log of a call that began before the database was open.
      this.#begin();
      this.#end = database.onConnection((isConnected) => {
        this.#isConnected = isConnected;
        this.current?.setConnected(isConnected);
      });
    });
  }

  watch(pc: RTCPeerConnection): void {
    this.#pc = pc;
    this.#begin();
  }

  /** Ends the log of the current connection, which is about to be closed. */
  unwatch(): void {
    this.#pc = undefined;
    this.current?.dispose();
    this.current = undefined;
  }

  dispose(): void {
    this.#isOver = true;
    this.unwatch();
    this.#end?.();
  }

  #begin(): void {
    if (this.#database && this.#pc)
      this.current = new WebrtcLogger(this.#database, this.#isConnected, this.#pc, this.facts);
  }
}
