import type { types } from 'mediasoup-client';

/** Track that a participant sends. "*" as `producerId` stands for all tracks of the participant. */
export interface ProducerInfo {
  participantId: string;
  producerId: string;
}

/** Tracks to receive, by participant and then by consumer id. */
export type ConsumeAnswer = Record<
  string,
  Record<string, { id: string; producerId: string; kind: types.MediaKind; rtpParameters: types.RtpParameters }>
>;

interface Exchange<Payload, Answer = object> {
  payload: Payload;
  answer: Answer;
}

/** Requests that the media server accepts, each with its payload and its response. */
export interface MediaServerRequests {
  close: Exchange<undefined>;
  getRouterRtpCapabilities: Exchange<undefined, types.RtpCapabilities>;
  createProducerTransport: Exchange<undefined, types.TransportOptions>;
  createConsumerTransport: Exchange<{ forceTcp: boolean }, types.TransportOptions>;
  connectProducerTransport: Exchange<{ dtlsParameters: types.DtlsParameters }>;
  connectConsumerTransport: Exchange<{ transportId: string; dtlsParameters: types.DtlsParameters }>;
  produce: Exchange<{ transportId: string; kind: types.MediaKind; rtpParameters: types.RtpParameters }, { id: string }>;
  consume: Exchange<{ producerInfos: ProducerInfo[]; rtpCapabilities: types.RtpCapabilities }, ConsumeAnswer>;
  resumeConsumer: Exchange<{ participantId: string; consumerId: string }>;
  pauseConsumer: Exchange<{ participantId: string; consumerId: string }>;
  resumeProducer: Exchange<{ producerId: string }>;
  pauseProducer: Exchange<{ producerId: string }>;
}

export type RequestName = keyof MediaServerRequests;

/** Event of the media server: a participant has started to send a track. */
export interface NewProducer {
  peerId: string;
  producerId: string;
  kind: types.MediaKind;
}
