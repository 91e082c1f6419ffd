/** One thing that the browser knows about what it receives. */
export interface ReceivedTrack {
  type: string;
  trackIdentifier?: string;
  audioLevel?: number;
  /** of a picture: how many there were */
  framesDecoded?: number;
}

export type ReceiveStats = Map<string, ReceivedTrack>;

interface ReceivedEntry extends ReceivedTrack {
  kind?: string;
}

/** Browsers of today tell the level of a sound in the entry of its line, those of before in one of its track. */
export function withAudioLevels(report: RTCStatsReport): ReceiveStats {
  const stats: ReceiveStats = new Map();
  report.forEach((entry: ReceivedEntry, id: string) => {
    const isSound = entry.type === 'inbound-rtp' && entry.kind === 'audio';
    stats.set(id, isSound ? { ...entry, type: 'track' } : entry);
  });
  return stats;
}
