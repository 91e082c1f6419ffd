import type { NewTestPatient, PatientFields, TestPatient } from '../../service/control/contract';
import type { DoctorWrites } from '../../service/control/conversations';
import type { Disturbance, ReceivedRequest } from '../../service/control/traffic';
import type { Entity } from '../../service/world';
import type { ThreadMessage } from '../../src/messages';
import type { PushPayload } from '../../src/shell/notifications/payloads';

type Fields = Record<string, unknown>;

/** Controls the service for one patient. It doesn't affect the patients of other tests. */
export class Control {
  private constructor(
    private readonly origin: string,
    readonly patient: TestPatient,
  ) {}

  /** Creates a new patient with demo data. */
  static async start(origin: string, wishes: NewTestPatient = {}): Promise<Control> {
    const patient = await send<TestPatient>(`${origin}/control/patients`, 'POST', wishes);
    return new Control(origin, patient);
  }

  /** Resolves with the last code that was sent to an e-mail address, even if it has no account. */
  async codeFor(address = this.patient.email): Promise<string | undefined> {
    const codes = await send<string[]>(`${this.origin}/control/codes/${encodeURIComponent(address)}`, 'GET');
    return codes.at(-1);
  }

  /** Resolves with a token that signs the patient in once, as a partner's link does. */
  async partnerToken(): Promise<string> {
    return (await send<{ token: string }>(this.address('links'), 'POST')).token;
  }

  /** Returns an address that signs a browser in as the patient and then opens `target`. */
  openAddress(target: string): string {
    return `${this.address('open')}?target=${encodeURIComponent(target)}`;
  }

  /** Returns an address that signs the browser in at the booking partner and opens a page there, such as "patient". */
  openPartner(name: string): string {
    return this.openAddress(`/ordavio-redirect?param=${btoa(`page=${name}`)}`);
  }

  change(fields: PatientFields): Promise<void> {
    return send(this.address(), 'PATCH', fields);
  }

  /** Ends all sessions, so the next request gets 401. */
  signOut(): Promise<void> {
    return send(this.address('sessions'), 'DELETE');
  }

  /** Sends an event to the patient's open pages, as soon as one of them listens. */
  push(payload: PushPayload): Promise<void> {
    return send(this.address('events'), 'POST', payload);
  }

  /** Lets a doctor write to the patient. Resolves with the stored messages. */
  doctorWrites(message: DoctorWrites): Promise<ThreadMessage[]> {
    return send(this.address('messages'), 'POST', message);
  }

  /** Resolves with the number of the patient's pages that listen to events. */
  listeners(): Promise<number> {
    return send(this.address('events'), 'GET');
  }

  /** Delays the next requests whose address contains `path`, or makes them fail. */
  disturb(path: string, disturbance: Omit<Disturbance, 'path'>): Promise<void> {
    return send(this.address('disturbances'), 'POST', { path, ...disturbance });
  }

  /** Resolves with those requests of the patient's pages so far whose address contains `path`. */
  async received(path = ''): Promise<ReceivedRequest[]> {
    const requests = await send<ReceivedRequest[]>(this.address('requests'), 'GET');
    return requests.filter(({ url }) => decodeURI(url).includes(path));
  }

  /** Resolves with the records of a collection such as "condition", as the service returns them. */
  records(kind: string): Promise<Entity[]> {
    return send(this.address(`records/${kind}`), 'GET');
  }

  addRecord(kind: string, fields: Fields): Promise<Entity> {
    return send(this.address(`records/${kind}`), 'POST', fields);
  }

  /** Changes a record as a doctor or another device would, so the application finds a newer date. */
  changeRecord(kind: string, id: string, fields: Fields): Promise<Entity> {
    return send(this.address(`records/${kind}/${id}`), 'PUT', fields);
  }

  removeRecord(kind: string, id: string): Promise<void> {
    return send(this.address(`records/${kind}/${id}`), 'DELETE');
  }

  /** Stores a file as an upload of the patient. */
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
