import { RawService } from '../../../toolkit';
import type { MediaServerClient } from '../media-server/media-server-client';

const READ_EVERY = 1000;
const KEPT_LEVELS = 6;

interface LevelRecord {
  /** Index in `data` at which the next audio level is stored. After the last index comes 0 again (ring buffer). */
  idx: number;
  data: number[];
}

interface PictureRecord {
  frames: number;
  /** Time at which the number of frames last changed. */
  timestamp: number;
}

/** Reads each second how loud every participant is, and whether their video still gets new frames. */
export class StatMonitor extends RawService<{ trackaudiolevel: { audioTrackId: string; audioLevel: number } }> {
  readonly audioTrackStats = new Map<string, LevelRecord>();
  readonly videoTrackStats = new Map<string, PictureRecord>();
  #timer?: ReturnType<typeof setInterval>;

  listen(client: Pick<MediaServerClient, 'getRecvStats'>): void {
    this.dispose();
    this.#timer = setInterval(() => {
      this.#read(client).catch((error) => console.error('The audio levels could not be read:', error));
    }, READ_EVERY);
  }

  dispose(): void {
    clearInterval(this.#timer);
  }

  async #read(client: Pick<MediaServerClient, 'getRecvStats'>): Promise<void> {
    const stats = await client.getRecvStats();
    for (const { type, trackIdentifier, audioLevel, framesDecoded: frames } of stats?.values() ?? []) {
      if (trackIdentifier && frames !== undefined && frames !== this.videoTrackStats.get(trackIdentifier)?.frames)
        this.videoTrackStats.set(trackIdentifier, { frames, timestamp: Date.now() });
      if (type !== 'track' || !trackIdentifier || typeof audioLevel !== 'number') continue;
      this.#keep(trackIdentifier, audioLevel);
      this.trigger('trackaudiolevel', { audioTrackId: trackIdentifier, audioLevel });
    }
  }

  #keep(trackId: string, level: number): void {
    const record = this.audioTrackStats.get(trackId) ?? { idx: 0, data: [] };
    this.audioTrackStats.set(trackId, record);
    if (record.idx >= KEPT_LEVELS) record.idx = 0;
    record.data[record.idx++] = level;
  }
}
