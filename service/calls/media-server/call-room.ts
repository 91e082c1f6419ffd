import { routerCapabilities } from './codecs';
import { Participant, type SendRequest } from './participant';
import type { SentTrack } from './sent-track';

interface Payload extends SendRequest {
  participantId: string;
  consumerId: string;
  producerId: string;
  producerInfos: { participantId: string; producerId: string }[];
}

/** Notifies a participant that another one has begun to send a track. */
type Announce = (to: Participant, track: SentTrack) => void;

const done = { done: true };

export class CallRoom {
  readonly participants = new Map<string, Participant>();

  constructor(private readonly announce: Announce) {}

  /** Handles a request and resolves with the reply. If it rejects, the page receives the error's message. */
  async answer(sender: string, callbackRef: string, request: string, payload: Payload): Promise<object> {
    if (request === 'close') {
      this.leave(sender);
      return done;
    }
    const participant = this.participants.get(sender) ?? new Participant(sender, callbackRef);
    this.participants.set(sender, participant);
    const answers: Record<string, () => object | Promise<object>> = {
      getRouterRtpCapabilities: () => routerCapabilities,
      createProducerTransport: async () => (await participant.openSending()).parameters,
      createConsumerTransport: async () => (await participant.openReceiving()).parameters,
      // Only confirms these two requests, because the page opens the connection itself after the reply.
      connectProducerTransport: () => done,
      connectConsumerTransport: () => done,
      produce: () => this.#produce(participant, payload),
      consume: () => this.#consume(participant, payload),
      resumeConsumer: () => this.#pause(participant, payload, false),
      pauseConsumer: () => this.#pause(participant, payload, true),
      resumeProducer: () => Object.assign(participant.sent.get(payload.producerId)!, { isPaused: false }) && done,
      pauseProducer: () => Object.assign(participant.sent.get(payload.producerId)!, { isPaused: true }) && done,
    };
    if (!Object.hasOwn(answers, request)) throw new Error(`Nobody knows "${request}".`);
    return answers[request]!();
  }

  leave(participantId: string): void {
    this.participants.get(participantId)?.close();
    this.participants.delete(participantId);
  }

  #produce(participant: Participant, payload: Payload): object {
    const track = participant.send(payload);
    for (const other of this.participants.values()) if (other !== participant) this.announce(other, track);
    return { id: track.id };
  }

  #consume(participant: Participant, { producerInfos }: Payload): object {
    const wanted = producerInfos.flatMap(({ participantId, producerId }) => {
      const tracks = [...(this.participants.get(participantId)?.sent.values() ?? [])];
      return producerId === '*' ? tracks : tracks.filter(({ id }) => id === producerId);
    });
    const answer: Record<string, Record<string, object>> = {};
    for (const track of wanted) {
      const { description } = participant.receive(track);
      answer[track.participantId] = { ...answer[track.participantId], [description.id]: description };
    }
    // Replies reach the page through the database, which doesn't store empty records. So the page would wait forever
    // for an empty reply.
    return wanted.length ? answer : { nobody: '' };
  }

  #pause(participant: Participant, { consumerId }: Payload, isPaused: boolean): object {
    // The participant may not have this track any more. If nothing arrives from a participant's page for a while, the
    // room removes the participant. When the page comes back, the participant starts without tracks, but the page may
    // still name an old one.
    participant.received.get(consumerId)?.pause(isPaused);
    return done;
  }
}
