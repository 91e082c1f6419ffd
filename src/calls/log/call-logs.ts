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

/** The logs of one call: each of its connections has its own. */
export class CallLogs {
  #database?: RealtimeDatabase;
  #isConnected = false;
  #current?: WebrtcLogger;
  #end?: () => void;
  #isOver = false;

  constructor(
    services: Needs,
    private readonly facts: { callId: string; userId: string },
  ) {
    logDatabase ??= open(services);
    void logDatabase.then((database) => {
      if (!database || this.#isOver) return;
      this.#database = database;
      this.#end = database.onConnection((isConnected) => {
        this.#isConnected = isConnected;
        this.#current?.setConnected(isConnected);
      });
    });
  }

  watch(pc: RTCPeerConnection): WebrtcLogger {
    this.#current = new WebrtcLogger(this.#database, this.#isConnected, pc, this.facts);
    return this.#current;
  }

  dispose(): void {
    this.#isOver = true;
    this.#current?.dispose();
    this.#end?.();
  }
}
