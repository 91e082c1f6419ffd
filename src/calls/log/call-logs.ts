import { openRealtimeDatabase, type RealtimeDatabase } from '../../platform/realtime-database';
import type { Services } from '../../shell/services';
import { WebrtcLogger } from './webrtc-logger';

type Needs = Pick<Services, 'reports' | 'user'>;

/** Asked for once: a page that can't log doesn't try again. */
let logDatabase: Promise<RealtimeDatabase | undefined> | undefined;

async function open({ reports, user }: Needs): Promise<RealtimeDatabase | undefined> {
  const configuration = await user.getFeatureFlag('videoLogs');
  // Most deployments have none.
  if (!configuration) return;
  try {
    return await openRealtimeDatabase(configuration as object, 'videologs');
  } catch (error) {
    reports.trackError(error);
    return;
  }
}

/** The log of one call: each of its connections writes its own. */
export class CallLogs {
  #database?: RealtimeDatabase;
  #isConnected = false;
  #pc?: RTCPeerConnection;
  #end?: () => void;
  #isOver = false;
  /** of the current connection; missing while there is nowhere to write */
  current?: WebrtcLogger;

  constructor(
    services: Needs,
    private readonly facts: { callId: string; userId: string },
  ) {
    logDatabase ??= open(services);
    void logDatabase.then((database) => {
      if (!database || this.#isOver) return;
      this.#database = database;
      // The first connection is made before the database is there.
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

  /** The connection is given up. */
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
