import { vi } from 'vitest';
import { ImageUploadClient } from '../../documents/upload/image-upload-client';
import { MessageDataService } from '../../messages/data/message-data-service';
import { SendToPharmacyFlow } from '../../messages/diagnosis/pharmacy/send-to-pharmacy-flow';
import { CasePayments } from '../../payments/case/case-payments';
import { FamilyService } from '../../profile/family/family-service';
import { LabResultsService } from '../../profile/labs/lab-results-service';
import { ConditionRecords } from '../../records/conditions/condition-records';
import { TreatmentRecords } from '../../records/treatments/treatment-records';
import { fakeServices } from '../../shell/fake-services';
import { EarlierTry } from '../../shell/requests/earlier-try';
import { Requests } from '../../shell/requests/requests';
import { serveWhoIsShown } from '../../shell/requests/server-of';
import { ActiveProfileService } from '../../shell/storage/active-profile-service';
import { CacheService } from '../../shell/storage/cache-service';
import { FakeStorage } from '../../shell/storage/fake-storage';
import { personShown } from '../../shell/storage/person-shown';
import { StorageService } from '../../shell/storage/storage-service';
import { playedCase } from './played-case';
import { playedInvitation } from './played-invitation';
import type { PlayedService, Stored } from './played-service';

const guard = <Reply>(work: Promise<Reply>) => work;

/** Creates the services of a page that are needed for new records. Windows of the same browser share `storage`. */
export function openPage(
  service: PlayedService,
  showMessage: (error: unknown) => Promise<void>,
  storage = new FakeStorage(),
) {
  const labResults: Record<string, []> = {};
  vi.stubGlobal('fetch', service.fetch);
  vi.stubGlobal('location', new URL('https://app.example/m/'));
  const services = fakeServices({
    dialogs: { showMessage },
    imageFileUpload: { getUploadData: () => new FormData() },
    loadingTool: { guardSlowSave: guard, tellSaved() {} },
    page: { isNativeShell: false, storage },
    pageLife: { catchUp: async () => {}, onConnected: async () => {} },
    owedPayments: { ask: async ({ shareId }) => service.shares.find(({ _id }) => _id === shareId)!.waitPaymentCase },
    profileService: {
      get current() {
        return { labResults: labResults[personShown(services)] ?? [] };
      },
      profile: async () => null,
      updateLabResults(list) {
        labResults[personShown(services)] = list as [];
      },
      updateProfileObject() {},
    },
    reports: { trackError() {} },
    shareService: {
      getKnownShares: async () => service.shares.slice() as never,
      updateShare: (id, fields) => services.server.share.updateOne(id, fields) as never,
    },
    site: {
      apiRoot: '/api/v1/',
      apiUrl: (path) => `/api/v1/${path}`,
      isOnLine: () => true,
      root: 'https://app.example',
    },
    user: {
      id: 'martha',
      dates: {},
      getUserPrivateKey: () => 'key',
      recognized: async () => {},
      get data() {
        const { condition, treatment } = structuredClone(service.people[personShown(services)]!);
        return { activeConditions: Promise.resolve([condition]), activeTreatments: Promise.resolve([treatment]) };
      },
    },
    viewService: { getViewModel: () => undefined },
  });
  services.requests = new Requests(services);
  services.activeProfileService = new ActiveProfileService(services);
  services.storageService = new StorageService(services);
  services.cacheService = new CacheService(services);
  serveWhoIsShown(services);
  services.conditionRecords = new ConditionRecords(services);
  services.treatmentRecords = new TreatmentRecords(services);
  services.familyService = new FamilyService(services);
  services.casePayments = new CasePayments(services);
  const threads = {
    addDbThread: (share: Stored) => ({ ...share, threadKey: share._id }),
    getKey: (one: Stored) => one.shareId,
  };
  const messages = new MessageDataService(threads as never, services);
  services.messageController = { messageService: messages } as never;
  return { service, services, messages };
}

type Page = ReturnType<typeof openPage>;

/** Resolves with the record that the patient believes to be stored. */
async function believed(sending: Promise<unknown>, meant: Stored): Promise<Stored> {
  try {
    await sending;
    return meant;
  } catch (error) {
    if (!(error instanceof EarlierTry)) throw error;
    // This error tells the patient that the service has already stored an earlier attempt. So the patient now expects
    // the record of that attempt on the service, and not the one that was sent now.
    return error.record as Stored;
  }
}

/** Returns a date to enter instead of `text`, in forms where the simulation changes a date. The date depends on the
 *  length of the text. All texts for one form differ in length, so their dates differ too. */
const dayOf = (text: string) => new Date(2026, 2, text.length + 1, 12).toISOString();

const textOfIllness = ({ name, severity, startDate }: Stored) => [name, severity, startDate].join();
const textOfSheet = ({ dateCreated, name, values }: Stored) => [name, values[0].value, dateCreated].join();

/** Saves a record with `text`. In the end, the simulation looks for this text in the list that `Kind.stored` returns.
 *  If this function resolves with a string, the simulation looks for that string instead, for example because the
 *  service has kept the text of an earlier attempt. */
type Press = (text: string) => Promise<unknown>;

export interface Kind {
  name: string;
  /** returns the texts of all records of this kind on the service */
  stored(service: PlayedService): string[];
  begin(page: Page, number: number): Press;
  /** The simulation recognises each record by its text. Normally it makes up the texts, and sometimes changes a text
   *  before it tries to save again, as a patient might. Records such as photos can't be edited after a failed attempt,
   *  so they take their texts from this list and keep them. */
  texts?: string[];
}

const ofAll = (read: (person: Stored) => string[]) => (service: PlayedService) =>
  Object.values(service.people).flatMap(read);

/** All kinds of records that patients can create. */
export const kinds: Kind[] = [
  {
    name: 'note',
    stored: ofAll(({ condition }) => condition.notes.map(({ text }: Stored) => text)),
    begin({ services }) {
      const form = {};
      const condition = `c-${personShown(services)}`;
      return (text) => services.conditionRecords.notes.add(condition, { text, type: 1 }, form);
    },
  },
  {
    name: 'symptom',
    stored: ofAll(({ condition }) => condition.symptoms.map(({ severity }: Stored) => severity)),
    begin({ services }, number) {
      const form = {};
      const [condition, name] = [`c-${personShown(services)}`, `Pain ${number}`];
      return (text) =>
        services.conditionRecords.symptoms.add(condition, { name, severity: text as never, isActive: true }, form);
    },
  },
  {
    name: 'medicine',
    stored: ofAll(({ treatment }) => treatment.items.flatMap(({ scheduledTimes }: Stored) => scheduledTimes)),
    begin({ services }, number) {
      const form = {};
      const [treatment, name] = [`t-${personShown(services)}`, `Tablets ${number}`];
      return (text) =>
        services.treatmentRecords.items.add(treatment, { name, scheduledTimes: [text], isActive: true }, form);
    },
  },
  {
    name: 'illness',
    stored: ofAll(({ news }) => news.map(textOfIllness)),
    begin({ services }, number) {
      const seen = [...services.conditionRecords.active.items];
      const fields = { name: `Gout ${number}`, severity: 3, startDate: dayOf(''), symptoms: [], treatments: [] };
      return async (text) => {
        const meant = { ...fields, ...(number % 2 ? { severity: text } : { startDate: dayOf(text) }) };
        return textOfIllness(await believed(services.conditionRecords.create(meant as never, seen), meant));
      };
    },
  },
  {
    name: 'lab sheet',
    stored: ofAll(({ profile }) => profile.labResults.map(textOfSheet)),
    begin({ services }, number) {
      const labs = new LabResultsService(services, { _id: `p-${personShown(services)}` });
      const form = {};
      const sheet = { name: '', panel: `Sheet ${number}`, values: [] };
      return async (text) => {
        const [value, dateCreated] = number % 2 ? [text, dayOf('')] : ['', dayOf(text)];
        const values = [{ id: 1, value }];
        const adding = labs.addCustomPanel(values, new Date(dateCreated), sheet, form);
        return textOfSheet(await believed(adding, { name: sheet.panel, values, dateCreated }));
      };
    },
  },
  {
    name: 'lab value',

    stored: ofAll(({ profile }) =>
      profile.labResults.flatMap(({ values }: Stored) => (values ?? []).map(({ value }: Stored) => value)),
    ),
    begin({ services }) {
      const labs = new LabResultsService(services, { _id: `p-${personShown(services)}` });
      const test = { id: 21, name: 'Potassium' };
      return (value) => labs.addTest(test, { id: 21, value }, new Date('2026-03-05'));
    },
  },
  {
    name: 'family member',
    stored: ({ family }) => family.map(({ firstName }) => firstName),
    begin({ services }, number) {
      const form = {};
      const member = { _id: null, lastName: `Jensen ${number}` };
      return (firstName) => services.familyService._saveFamilyMember({ ...member, firstName } as never, form);
    },
  },
  {
    name: 'message',

    stored: ({ messages }) => messages.map(({ message }) => message),
    begin({ messages }, number) {
      const form = {};
      const otherParticipant = { shareId: number % 2 ? 'weber' : 'martin' };
      return (messageText) => messages.addNewMessage({ otherParticipant, messageText, form });
    },
  },
  playedCase,
  playedInvitation,
  {
    name: 'order',
    stored: ({ messages }) =>
      messages.map(({ customMessageData }) => customMessageData.prescription.patientDetails.city),
    begin({ services }, number) {
      const prescription = { prescriptionNo: String(number), date: '' };
      return async (city) => {
        const flow = new SendToPharmacyFlow(services, prescription, 'm');
        return (await flow.send({ city } as never)).patientDetails?.city;
      };
    },
  },
  {
    name: 'photo',

    // The text of a photo is the content of its file.
    texts: ['red', 'green', 'blue'],
    stored: ofAll(({ image }) => image.map(({ text }: Stored) => text)),
    begin: ({ services }) => {
      const client = new ImageUploadClient(services);
      const person = personShown(services);
      const files = new Map<string, File>();
      return (text) => {
        // Selects the same person again, because the application does so whenever a photo is sent in a conversation.
        services.activeProfileService.setId(person);
        if (!files.has(text)) files.set(text, new File([text], 'image.jpg'));
        return client.saveUploadImages({ files: [files.get(text)!] });
      };
    },
  },
];
