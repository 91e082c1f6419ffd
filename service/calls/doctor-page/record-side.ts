import { DoctorSide } from './doctor-side';

interface SignalRecord {
  msg: string;
  type: string;
}

/** Version 2 of signalling: each side writes records into a branch of its own. If both make an offer at the same time,
 *  the doctor's offer is used. */
export class RecordSide extends DoctorSide {
  #written = 0;
  #isOffering = false;
  #taken: Promise<unknown> = Promise.resolve();

  start(): void {
    const { callId, database } = this.call;
    const patient = `video-v2/${callId}/vemora`;
    // Removes the sign that the doctor left this call before, because the patient's page would drop the connection.
    void database.remove(this.#place('callclosed'));
    this.#write('init', 'init', { initialized: true });
    this.connect();
    database.onValue(`${patient}/sdp`, (value) => {
      if (!value) return;
      const description = read<RTCSessionDescriptionInit>(value);
      const hasOffered = this.#isOffering || this.hasOffered;
      if (description.type === 'offer' && hasOffered && !this.isNewSession(description)) {
        // Doesn't clear `sdp`, because the patient's answer may have replaced the offer there, and would get lost.
        this.ignore(description);
        return;
      }
      void database.remove(`${patient}/sdp`);
      this.#taken = this.#taken.then(() => this.take(description)).catch(console.error);
    });
    database.onChildAdded(`${patient}/ice`, (value, key) => {
      void database.remove(`${patient}/ice/${key}`);
      this.#taken = this.#taken.then(() => this.add(read(value)));
    });
  }

  async leave(): Promise<void> {
    this.pc.close();
    await this.#write('callclosed', 'callclosed', { closed: true });
  }

  protected override connect(): void {
    super.connect();
    // Resets the flag, because the previous connection may have been closed while it was making an offer.
    this.#isOffering = false;
    const { pc } = this;
    pc.onnegotiationneeded = async () => {
      // Outside a browser, this event also comes after the patient's offer was answered. No further offer is needed
      // then.
      if (pc.remoteDescription) return;
      this.#isOffering = true;
      await pc.setLocalDescription();
      this.#isOffering = false;
      this.send(pc.localDescription!);
    };
  }

  protected send(description: RTCSessionDescription): void {
    void this.#write('sdp', description.type, description);
  }

  protected sendCandidate(candidate: RTCIceCandidate): void {
    void this.call.database.push(this.#place('ice'), this.#record('ice', candidate));
  }

  #write(name: string, type: string, message: object): Promise<void> {
    return this.call.database.set(this.#place(name), this.#record(type, message));
  }

  #record(type: string, message: object) {
    return { msg: JSON.stringify(message), type, msgIdx: ++this.#written, timestamp: Date.now() };
  }

  #place(name: string): string {
    return `video-v2/${this.call.callId}/md/${name}`;
  }
}

const read = <Message>(value: unknown): Message => JSON.parse((value as SignalRecord).msg);
