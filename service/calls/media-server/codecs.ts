export type Kind = 'audio' | 'video';

const pictureLost = [
  { type: 'nack', parameter: 'pli' },
  { type: 'ccm', parameter: 'fir' },
];

const codecs = {
  audio: { mimeType: 'audio/opus', clockRate: 48_000, channels: 2 },
  video: { mimeType: 'video/VP8', clockRate: 90_000, rtcpFeedback: pictureLost },
};

export const payloadTypes = { audio: 100, video: 101 };

export const routerCapabilities = {
  codecs: (['audio', 'video'] as const).map((kind) => ({
    ...codecs[kind],
    kind,
    preferredPayloadType: payloadTypes[kind],
  })),
};

/** RTP header extension that names each packet's track. Without it, pages could confuse the tracks. */
export const trackName = { uri: 'urn:ietf:params:rtp-hdrext:sdes:mid', id: 1 } as const;

/** Returns the parameters with which a page receives a track. */
export const receiveParameters = (kind: Kind, mid: number, ssrc: number) => ({
  mid: String(mid),
  codecs: [{ ...codecs[kind], payloadType: payloadTypes[kind] }],
  headerExtensions: [trackName],
  encodings: [{ ssrc }],
  rtcp: { cname: 'call', reducedSize: true, mux: true },
});
