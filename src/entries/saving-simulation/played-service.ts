/*
 * Keeps a patient's records in memory and answers the page's requests from them, over a line that
 * may fail. Requests from `fetch` are unpacked and passed to `ajax`, which reads, changes or
 * removes records, while uploads come in through `formRequest`. Changes and uploads both pass
 * through `#write`, where the line decides whether and when the records change and whether the
 * page gets a reply. Replies are copies, so the page can't alter the stored records by editing
 * what it received.
 */
import { wait } from '../../shell/helpers/wait';
import { RequestError } from '../../shell/requests/request-error';
import type { RequestOptions } from '../../shell/requests/requests';
import type { Line } from './played-forms';

// biome-ignore lint/suspicious/noExplicitAny: records of many kinds
export type Stored = Record<string, any>;

const now = () => new Date().toISOString();

/** Returns the records that the service has of one person. */
const person = (id: string) => ({
  condition: { _id: `c-${id}`, name: 'Flu', isActive: true, dateUpdated: now(), symptoms: [], notes: [] },
  treatment: { _id: `t-${id}`, conditionId: `c-${id}`, isActive: true, dateUpdated: now(), items: [] },
  profile: { _id: `p-${id}`, userId: id, labResults: [] },
  image: [],
  /** illnesses that were added later */
  news: [],
});

/** Parent record and list that contain the records of each kind. */
const CHILDREN: Record<string, [parent: string, list: string]> = {
  note: ['condition', 'notes'],
  symptom: ['condition', 'symptoms'],
  treatmentItem: ['treatment', 'items'],
  labResult: ['profile', 'labResults'],
};

const API = '/api/v1/';
/** Header with the person whom a request is about. */
const PERSON = 'X-Vemora-Profile';
/** Time in milliseconds after which the simulated gateway answers with an error, although the service may still be
 *  working on the request. The page tells the patient earlier that the request took too long, but it doesn't cancel the
 *  request. So this error can still arrive afterwards. */
const GATEWAY_PATIENCE = 15_000;

/** Simulates a service that creates a new record for each request, even for a repeated one. */
export class PlayedService {
  readonly people: Record<string, Stored> = { martha: person('martha'), sofie: person('sofie') };
  readonly shares: Stored[] = [{ _id: 'weber' }, { _id: 'martin' }];
  readonly messages: Stored[] = [];
  readonly family: Stored[] = [];
  readonly invitations: Stored[] = [];
  #count = 0;

  constructor(private readonly line: Line) {}

  /** replaces the browser's `fetch` */
  readonly fetch = async (address: string, { body, headers, method }: RequestInit): Promise<Response> => {
    // Without this header, `person` is undefined, so the default in `ajax` selects martha.
    const person = new Headers(headers).get(PERSON) ?? undefined;
    const options = { body: body && JSON.parse(body as string), method, person } as RequestOptions;
    try {
      // The address has to begin with `API`, because its length is cut off unchecked:
      // "/api/v1/note/c-sofie" becomes "note/c-sofie".
      const reply = await this.ajax(address.slice(API.length), options);
      // `Response.json` throws on undefined, so an empty reply is sent as null.
      return reply instanceof Blob ? new Response(reply) : Response.json(reply ?? null);
    } catch (error) {
      const { isTimeout, status } = error as RequestError;
      // With a fate of "late", the error has status 0 and `isTimeout`. The page therefore gets a
      // 504 after the wait, and not a rejection.
      if (isTimeout) await wait(GATEWAY_PATIENCE);
      // Rethrowing makes `fetch` reject, as the browser's does if there is no connection. Errors
      // with a status become ordinary responses instead.
      if (!status && !isTimeout) throw error;
      return new Response('', { status: status || 504 });
    }
  };

  async ajax(path: string, { body, method = 'GET', person = 'martha' }: RequestOptions = {}): Promise<unknown> {
    // Splits before decoding, so that an encoded slash stays within its value. "note/c-martha/r5"
    // gives the name "note" and the values "c-martha" and "r5".
    const [name = '', ...values] = path.split('/').map(decodeURIComponent);
    if (method === 'DELETE') return this.#write(() => this.#remove(name, values, person));
    if (method !== 'GET') return this.#write(() => this.#change(name, values, structuredClone(body), person));
    this.line.read();
    return structuredClone(this.#read(name, values, person));
  }

  /** replaces the browser's `XMLHttpRequest`, which uploads files */
  readonly formRequest = (() => {
    // Bound here, because `this` is the single upload request inside the class below.
    const upload = this.#upload.bind(this);
    return class {
      readonly upload = {};
      status = 0;
      responseText = '';
      onloadend = () => {};
      #person = 'martha';

      open(): void {}

      setRequestHeader(name: string, person: string): void {
        if (name === PERSON) this.#person = person;
      }

      async send(form: FormData): Promise<void> {
        const file = form.get('image') as File;
        const text = await file.text();
        try {
          this.responseText = JSON.stringify(upload(file.name, text, this.#person));
          this.status = 200;
        } catch (error) {
          // After a time-out the request stays silent, as if still running. `onloadend` is then
          // called only when the page calls `abort`, with `status` still 0.
          if ((error as RequestError).isTimeout) return;
          this.status = (error as RequestError).status;
        }
        this.onloadend();
      }

      abort(): void {
        this.onloadend();
      }
    };
  })();

  /** `text` is the content of the file. */
  #upload(name: string, text: string, person: string): unknown {
    return this.#write(() => {
      const image = { _id: this.#newId(), images: [{ _id: 'f', name }], text };
      this.people[person]!.image.push(image);
      return [image];
    });
  }

  #write<Reply>(work: () => Reply): Reply {
    let reply: Reply;
    // The line may run this callback at once, later or not at all. If it throws, the caller gets
    // the error and no reply, even if the records have changed. `reply` is only used if the line
    // returns normally, so the callback must have run by then.
    this.line.write(() => {
      reply = work();
    });
    return structuredClone(reply!);
  }

  #read(name: string, [kind = '', ...values]: string[], person: string): unknown {
    const own = this.people[person]!;
    if (name === 'imageFile') return new Blob([own.image.find(({ _id }: Stored) => _id === kind).text]);
    if (name === 'getFamilyMembers') return { subAccounts: this.family, individualAccounts: this.invitations };
    // The second value after the name is JSON that contains the `shareId` of the conversation.
    if (name === 'message') return this.messages.filter(({ shareId }) => shareId === JSON.parse(values[0]!).shareId);
    if (name === 'share') return kind === 'one' ? this.shares.find(({ _id }) => _id === values[0]) : this.shares;
    if (name === 'parentProfile') return { profile: this.people.martha!.profile };
    if (name === 'condition') return [own.condition, ...own.news];
    // The other names, such as "treatment" and "profile", stand for a single record, which is
    // returned as a list of one.
    return name === 'image' ? own.image : [own[name]];
  }

  #remove(name: string, [first, id]: string[], person: string): unknown {
    const [parent, list] = CHILDREN[name]!;
    const records: Stored[] = this.people[person]![parent][list!];
    // The id is the last value, whether or not the parent's id precedes it. `#known` throws for a
    // missing record before `splice` runs. Otherwise, `indexOf` would return -1 and `splice` would
    // remove the last record of the list.
    records.splice(records.indexOf(this.#known(records, id ?? first)), 1);
    return now();
  }

  /** Returns a record. Throws if it was deleted. */
  #known(records: Stored[], id?: string): Stored {
    const record = records.find(({ _id }) => _id === id);
    if (!record) throw RequestError.of({ status: 404 });
    return record;
  }

  /**
   * The HTTP method plays no part here: the name and the ids decide between creating and updating.
   * Special names are handled first, and the rest falls through to the lists in `CHILDREN` or to
   * the family.
   */
  #change(name: string, [first, id]: string[], body: unknown, person: string): unknown {
    const fields = body as Stored;
    if (name === 'newMessage') return this.#newMessage(fields);
    if (name === 'prescriptionToPharmacy')
      return this.#newMessage({ caseData: { isCustomRequest: true }, customMessageData: fields });
    if (name === 'addRelatedProfile') {
      this.invitations.push({ ...fields, invitation: { email: fields.relatedProfileEmail } });
      return {};
    }
    if (name === 'share') return Object.assign(this.#share(first!), fields);
    if (name === 'updateCasePaid') return Object.assign(this.#share(fields.shareId), { requestUrgent: fields.urgent });
    const own = this.people[person]!;
    // Changes martha's profile even if the request is about another person.
    if (name === 'updateParentProfile') return Object.assign(this.people.martha!.profile, fields);
    if (name === 'createFullCondition') {
      const condition = { ...fields, _id: this.#newId(), isActive: true, dateUpdated: now() };
      own.news.push(condition);
      return { condition };
    }
    if (name === 'addCustomLabResult')
      return this.#change('labResult', ['p'], { ...fields, id: 0, name: fields.panel.panel }, person);
    // Puts `panelId` in the place of the record's id, so the existing sheet is updated, or a 404
    // is thrown if it was deleted.
    if (name === 'updateCustomPanel') return this.#change('labResult', ['p', fields.panelId], fields, person);
    const [parent, list] = CHILDREN[name] ?? [];
    const records: Stored[] = parent ? own[parent][list!] : this.family;
    // "note/c-martha" has no second value, so a note without `_id` is added. "note/c-martha/r5"
    // updates r5. The parent's id isn't checked, since `person` already selects the parent.
    const known = id ?? fields._id;
    const record = known ? this.#known(records, known) : { _id: this.#newId() };
    if (!known) records.push(record);
    Object.assign(record, fields, { dateUpdated: now() });
    return parent ? record : { profile: { familyMembers: this.family } };
  }

  /**
   * Without a `shareId`, as for prescriptions, each message starts a new conversation. A repeated
   * request thus adds both a second message and a second conversation.
   */
  #newMessage({ caseData, shareId = this.#newId(), ...fields }: Stored): unknown {
    // A conversation that exists is used as it is, and `caseData` is ignored. For a new one,
    // `caseData` is spread last and so overrides the fields above it.
    const thread = this.shares.find(({ _id }) => _id === shareId) ?? {
      _id: shareId,
      isVemoraRequest: !caseData?.isCustomRequest,
      requestUrgent: caseData?.urgent,
      waitPaymentCase: caseData?.isPaymentOrder,
      ...caseData,
    };
    if (!this.shares.includes(thread)) this.shares.push(thread);
    const message = { ...fields, _id: this.#newId(), shareId, date: now(), isOutgoing: true };
    // Puts the newest message first.
    this.messages.unshift(message);
    return { message, thread };
  }

  #share(id: string): Stored {
    return this.shares.find(({ _id }) => _id === id)!;
  }

  #newId(): string {
    // All kinds of records share this counter, so an id is never used twice, even after a removal.
    return `r${++this.#count}`;
  }
}
