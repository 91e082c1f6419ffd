import { RawService } from '../../../toolkit';
import type { MediaServerClient } from '../media-server/media-server-client';

const READ_EVERY = 1000;
const KEPT_LEVELS = 6;

interface LevelRecord {
  /** place of the next level */
  idx: number;
  data: number[];
}

/** Reads each second how loud everybody is. */
export class StatMonitor extends RawService<{ trackaudiolevel: { audioTrackId: string; audioLevel: number } }> {
  readonly audioTrackStats = new Map<string, LevelRecord>();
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
    for (const { type, trackIdentifier, audioLevel } of stats?.values() ?? []) {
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
