import type { RealtimeDatabase } from '../../../platform/realtime-database';

export interface RequestChannel {
  database: RealtimeDatabase;
  callId: string;
  participantId: string;
  callbackRef: string;
}

/** One request to the media server, from sending it to its response. */
export class MediaServerRequest {
  readonly requestId = crypto.randomUUID();
  status: 'new' | 'running' | 'completed' | 'canceled' | 'failed' = 'new';
  #channel?: RequestChannel;
  #settle?: { resolve: (answer: never) => void; reject: (reason: unknown) => void };

  constructor(channel: RequestChannel) {
    this.#channel = channel;
  }

  run<Answer>(name: string, payload?: object): Promise<Answer> {
    this.status = 'running';
    const answer = new Promise<Answer>((resolve, reject) => {
      this.#settle = { resolve, reject };
    });
    this.#send(name, payload).catch((error) => this.#fail(error));
    return answer;
  }

  onResponse(message: { error?: unknown }): void {
    if (this.status === 'running') {
      this.status = 'completed';
      if (message.error) this.#fail(message.error);
      else this.#settle?.resolve(message as never);
    }
    this.dispose();
  }

  /** Leaves the promise of `run` pending for ever: whatever waits for it stops there, without an error. */
  cancel(): void {
    this.status = 'canceled';
    this.dispose();
  }

  dispose(): void {
    this.#channel = undefined;
    this.#settle = undefined;
  }

  async #send(request: string, payload?: object): Promise<void> {
    const { database, callId, participantId: sender, callbackRef } = this.#channel!;
    const message = { ...(payload && { payload }), request, requestId: this.requestId, callbackRef };
    const key = await database.push(callId, { sender, message });
    // The media server gets a request as soon as it is stored, so a failure to remove it afterwards does no harm.
    database.remove(`${callId}/${key}`).catch(() => {});
  }

  #fail(reason: unknown): void {
    if (this.status === 'canceled') return;
    this.status = 'failed';
    this.#settle?.reject(reason);
  }
}
