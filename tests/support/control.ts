import type { NewTestPatient, PatientFields, TestPatient } from '../../service/control/contract';
import type { DoctorWrites } from '../../service/control/conversations';
import type { Disturbance, ReceivedRequest } from '../../service/control/traffic';
import type { Entity } from '../../service/world';
import type { ThreadMessage } from '../../src/messages';
import type { PushPayload } from '../../src/shell/notifications/payloads';

type Fields = Record<string, unknown>;

/** Steers the service for one patient. Other tests' patients notice nothing. */
export class Control {
  private constructor(
    private readonly origin: string,
    readonly patient: TestPatient,
  ) {}

  /** Makes a new patient with demo data. */
  static async start(origin: string, wishes: NewTestPatient = {}): Promise<Control> {
    const patient = await send<TestPatient>(`${origin}/control/patients`, 'POST', wishes);
    return new Control(origin, patient);
  }

  /** The code last sent to an e-mail address, also of somebody without an account. */
  async codeFor(address = this.patient.email): Promise<string | undefined> {
    const codes = await send<string[]>(`${this.origin}/control/codes/${encodeURIComponent(address)}`, 'GET');
    return codes.at(-1);
  }

  /** A token that signs the patient in through a partner's link, once. */
  async partnerToken(): Promise<string> {
    return (await send<{ token: string }>(this.address('links'), 'POST')).token;
  }

  /** Address that signs a browser in as the patient and goes on to `target`. */
  openAddress(target: string): string {
    return `${this.address('open')}?target=${encodeURIComponent(target)}`;
  }

  /** Signs the browser in at the booking partner and goes on to one of its pages, such as "patient". */
  openPartner(name: string): string {
    return this.openAddress(`/ordavio-redirect?param=${btoa(`page=${name}`)}`);
  }

  change(fields: PatientFields): Promise<void> {
    return send(this.address(), 'PATCH', fields);
  }

  /** Ends all sessions: the next request is answered with 401. */
  signOut(): Promise<void> {
    return send(this.address('sessions'), 'DELETE');
  }

  /** Sends a notification to the patient's open pages; waits until one listens. */
  push(payload: PushPayload): Promise<void> {
    return send(this.address('events'), 'POST', payload);
  }

  /** Lets a doctor write to the patient. Answers the stored messages. */
  doctorWrites(message: DoctorWrites): Promise<ThreadMessage[]> {
    return send(this.address('messages'), 'POST', message);
  }

  /** How many pages of the patient listen to notifications. */
  listeners(): Promise<number> {
    return send(this.address('events'), 'GET');
  }

  /** Delays or fails the next requests whose address contains `path`. */
  disturb(path: string, disturbance: Omit<Disturbance, 'path'>): Promise<void> {
    return send(this.address('disturbances'), 'POST', { path, ...disturbance });
  }

  /** What the patient's pages have sent so far, as far as the address contains `path`. */
  async received(path = ''): Promise<ReceivedRequest[]> {
    const requests = await send<ReceivedRequest[]>(this.address('requests'), 'GET');
    return requests.filter(({ url }) => decodeURI(url).includes(path));
  }

  /** Records of a collection such as "condition", as the server has them. */
  records(kind: string): Promise<Entity[]> {
    return send(this.address(`records/${kind}`), 'GET');
  }

  addRecord(kind: string, fields: Fields): Promise<Entity> {
    return send(this.address(`records/${kind}`), 'POST', fields);
  }

  /** Changes a record as a doctor or another device would: the application finds a newer date. */
  changeRecord(kind: string, id: string, fields: Fields): Promise<Entity> {
    return send(this.address(`records/${kind}/${id}`), 'PUT', fields);
  }

  removeRecord(kind: string, id: string): Promise<void> {
    return send(this.address(`records/${kind}/${id}`), 'DELETE');
  }

  /** Stores a file as the patient's own upload. */
  async upload(name: string, content: Uint8Array): Promise<void> {
    const body = new FormData();
    body.append('image', new File([content as BlobPart], name));
    const { session, securityKey } = this.patient;
    const headers = { 'X-Vemora-Session': session, 'X-Vemora-User-Key': securityKey.privateKey };
    const reply = await fetch(`${this.origin}/api/v1/saveImage`, { method: 'POST', body, headers });
    if (!reply.ok) throw new Error(`${name}: ${reply.status} ${await reply.text()}`);
  }

  private address(path = ''): string {
    return `${this.origin}/control/patients/${this.patient.id}/${path}`;
  }
}

async function send<Reply>(address: string, method: string, body?: object): Promise<Reply> {
  const reply = await fetch(address, {
    method,
    ...(body && { headers: { 'Content-Type': 'application/json' }, body: JSON.stringify(body) }),
  });
  if (!reply.ok) throw new Error(`${method} ${address}: ${reply.status} ${await reply.text()}`);
  return reply.json();
}
