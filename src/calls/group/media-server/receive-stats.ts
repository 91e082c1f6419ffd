/** Entry of the browser's statistics about received media. */
export interface ReceivedTrack {
  type: string;
  trackIdentifier?: string;
  audioLevel?: number;
  /** Number of video frames decoded so far. */
  framesDecoded?: number;
}

export type ReceiveStats = Map<string, ReceivedTrack>;

interface ReceivedEntry extends ReceivedTrack {
  kind?: string;
}

/** Returns a copy of the statistics in which the entries with audio levels have the type `track`, as in older browsers.
 *  In newer ones, their type is `inbound-rtp`. */
export function withAudioLevels(report: RTCStatsReport): ReceiveStats {
  const stats: ReceiveStats = new Map();
  report.forEach((entry: ReceivedEntry, id: string) => {
    const isSound = entry.type === 'inbound-rtp' && entry.kind === 'audio';
    stats.set(id, isSound ? { ...entry, type: 'track' } : entry);
  });
  return stats;
}
