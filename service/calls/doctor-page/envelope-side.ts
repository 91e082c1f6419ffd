/*
 * Trades JSON messages with the patient's page through one list of records under the call id.
 * Incoming ones go to the connection that `DoctorSide` manages. No offer is made at the start: it
 * waits for a message with `showOtherVideo`, while an offer from the patient is answered directly.
 */
import { DoctorSide } from './doctor-side';

interface Payload {
  ice?: RTCIceCandidateInit;
  sdp?: RTCSessionDescriptionInit;
  /** asks the other side to make an offer */
  showOtherVideo?: true;
  toggleCamera?: true;
  terminateConnection?: true;
  isCameraActive?: boolean;
}

/** Version 1 of signalling: the doctor's side makes an offer only if the patient's side asks for it. */
export class EnvelopeSide extends DoctorSide {
  /**
   * The list also hands back this page's own messages, and this id is how they are recognised and
   * skipped.
   */
  readonly #id = crypto.randomUUID();

  start(): void {
    const { callId, database } = this.call;
    this.connect();
    database.onChildAdded(callId, (value) => {
      const { message, sender } = value as { message?: string; sender?: string };
      if (message && sender !== this.#id) this.#read(JSON.parse(message));
    });
  }

  async leave(): Promise<void> {
    this.pc.close();
    await this.#send({ terminateConnection: true });
  }

  protected send(description: RTCSessionDescription): void {
    void this.#send({ sdp: description, isCameraActive: true });
  }

  protected sendCandidate(candidate: RTCIceCandidate): void {
    void this.#send({ ice: candidate.toJSON() });
  }

  #read({ ice, sdp, showOtherVideo }: Payload): void {
    if (ice) this.add(ice);
    else if (sdp) this.take(sdp).catch(console.error);
    else if (showOtherVideo) this.#offer().catch(console.error);
  }

  /**
   * If an offer is still unanswered, a repeated request sends the same one again. Once a remote
   * description is set, a new connection replaces the old one before the next offer.
   */
  async #offer(): Promise<void> {
    if (!this.hasOffered) {
      if (this.pc.remoteDescription) this.connect();
      await this.pc.setLocalDescription();
    }
    this.send(this.pc.localDescription!);
  }

  async #send(payload: Payload): Promise<void> {
    const { callId, database } = this.call;
    const key = await database.push(callId, { sender: this.#id, message: JSON.stringify(payload) });
    await database.remove(`${callId}/${key}`);
  }
}
