/*
 * Plays each entry of a table of changes against a simulated server and checks that switching the
 * person shown, at any moment the code can pause, makes no difference. open builds real services
 * and view models on fake browser globals, with PlayedService behind fetch and XMLHttpRequest.
 * play runs one change and counts the moments when a reply arrives or a question is answered. The
 * first test takes a run without a switch as the model, then repeats the run for each such moment
 * and expects an equal result. The last test checks that the table leaves out no kind of change.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { ConfirmAppointmentViewModel } from '../booking/confirmation/confirm-appointment-view-model';
import type { DoctorRecord, Share } from '../doctors';
import type { InstalledProtocol } from '../doctors/protocols/model/installed-protocol';
import { ProtocolService } from '../doctors/protocols/protocol-service';
import { ShareService } from '../doctors/share-service';
import type { ImageRecord } from '../documents';
import { DesktopUpload } from '../documents/desktop-upload/desktop-upload';
import type { DesktopUploadViewModel } from '../documents/desktop-upload/desktop-upload-view-model';
import { ImageService } from '../documents/images/image-service';
import { ImageDetailsViewModel } from '../documents/screens/details/image-details-view-model';
import { ImageBindingService } from '../documents/screens/image-binding-service';
import { DermaImagesWizard } from '../messages/new-case/photos/derma-images-wizard';
import type { SelectPhotoViewModel } from '../messages/new-case/photos/select-photo-view-model';
import type { AdditionalQuestionViewModel } from '../messages/new-case/questions/additional-question-view-model';
import { AdditionalQuestionsWizard } from '../messages/new-case/questions/additional-questions-wizard';
import { MessageController } from '../messages/section/message-controller';
import { ProfileEditViewModel } from '../profile/edit/profile-edit-view-model';
import { LabResultsService } from '../profile/labs/lab-results-service';
import { ProfileBindingService } from '../profile/profile-binding-service';
import { ProfileService } from '../profile/profile-service';
import { valueConverter } from '../profile/rules/value-converter';
import { ProfileSpecificFields } from '../profile/specific/profile-specific-fields';
import { WeightHeightService } from '../profile/weight-height/weight-height-service';
import { ConditionModule } from '../records/conditions/condition-module';
import { ConditionRecords } from '../records/conditions/condition-records';
import { ReminderService } from '../records/reminders/reminder-service';
import { type FoundItem, TreatmentModule } from '../records/treatments/treatment-module';
import { TreatmentRecords } from '../records/treatments/treatment-records';
import { AddVitalViewModel } from '../records/vitals/add/add-vital-view-model';
import { vitals } from '../records/vitals/model/vitals';
import { fakeServices } from '../shell/fake-services';
import { AppState } from '../shell/hooks/app-state';
import { declarations } from '../shell/requests/create-rest-services';
import { operationsOfPerson } from '../shell/requests/operations';
import { Requests } from '../shell/requests/requests';
import { allServices } from '../shell/requests/rest-operation';
import { serveWhoIsShown } from '../shell/requests/server-of';
import type { Services } from '../shell/services';
import type { StepWizard } from '../shell/steps/step-wizard';
import type { WizardContext } from '../shell/steps/wizard-step';
import { ActiveProfileService } from '../shell/storage/active-profile-service';
import { CacheService } from '../shell/storage/cache-service';
import { FakeStorage } from '../shell/storage/fake-storage';
import { LastItemCache } from '../shell/storage/last-item-cache';
import { StorageService } from '../shell/storage/storage-service';

// A mother looks after her daughter's records. Each change must be stored for its own person, no matter which of the
// two is shown when the reply arrives.

type Id = 'martha' | 'sofie';
// biome-ignore lint/suspicious/noExplicitAny: records of all kinds
type Stored = Record<string, any>;

/**
 * Same instant as the faked clock, so dates made during a run equal those in the records.
 */
const NOON = '2026-03-05T12:00:00.000Z';
const times = { dateCreated: NOON, dateUpdated: NOON };

/**
 * Every id starts with its person, except that of the family member. A request that carries
 * Martha's id but names Sofie in its header finds nothing in Sofie's records and gets a 404, so a
 * mix-up shows. Each call builds new objects, because PlayedService changes them in place.
 */
const recordsOf = (id: Id): Record<string, Stored[]> => ({
  profile: [
    {
      _id: `${id}-p`,
      userId: id,
      ...(id === 'sofie' && { parentId: 'martha' }),
      firstName: id,
      lastName: 'Jensen',
      allergies: [`Allergy of ${id}`],
      familyMembers: [{ _id: 'sofie' }],
      labResults: [{ _id: `${id}-l`, id: 1, name: 'Ferritin', values: [{ id: 1, value: '20' }], ...times }],
    },
  ],
  condition: [
    {
      _id: `${id}-c`,
      name: 'Flu',
      isActive: true,
      severity: 3,
      symptoms: [{ _id: `${id}-s`, name: 'Cough', isActive: true, severity: 3, ...times }],
      notes: [{ _id: `${id}-n`, text: 'Since Monday', ...times }],
      ...times,
    },
  ],
  treatment: [
    {
      _id: `${id}-t`,
      conditionId: `${id}-c`,
      isActive: true,
      items: [
        { _id: `${id}-i`, name: 'Tablets', isActive: true, type: 1, symptoms: [], scheduledTimes: [NOON], ...times },
      ],
      ...times,
    },
  ],
  image: [{ _id: `${id}-d`, description: `Letter of ${id}`, images: [], date: NOON }],
  share: [],
  installedProtocols: [
    { _id: `${id}-a`, protocolKey: 'diary', serverItems: [{ id: '1', type: 'notification', unread: true }] },
  ],
});

/** Parent record and list that contain the records of each kind. */
const children: Record<string, [parent: string, list: string]> = {
  symptom: ['condition', 'symptoms'],
  note: ['condition', 'notes'],
  treatmentItem: ['treatment', 'items'],
  labResult: ['profile', 'labResults'],
};

/** Simulated service. A request changes the records of the person whom its header names. */
class PlayedService {
  /**
   * Both people's records live side by side, so a change that lands with the wrong person shows up
   * in the comparison of the results.
   */
  readonly records = { martha: recordsOf('martha'), sofie: recordsOf('sofie') };
  /** requests that change something, each with its person */
  readonly changes: [person: Id, request: string][] = [];
  /** How the next change fails. With "lost", the service saves the change, but its reply doesn't arrive. With "away",
   *  the reply doesn't arrive, and the change isn't saved either. */
  fate?: 'lost' | 'away';
  /**
   * Starts at 0 for each simulated service, so the same change gets the same ids in each run and
   * the results can be compared.
   */
  #ids = 0;

  /**
   * Throws a number as the HTTP status of a failure, which send turns into a response. Anything
   * else that is thrown is a real error and is passed on.
   */
  answer(path: string, method: string, person: Id, body: Stored = {}): unknown {
    // The first part of the path is the operation, the rest are ids: "symptom/martha-c/martha-s"
    // gives "symptom" and two ids.
    const [operation = '', ...ids] = path.split('/');
    // Reads return before fate is looked at, so they neither fail nor use up the failure that is
    // meant for the next change.
    if (method === 'GET') return this.#read(this.records[person], operation, ids);
    if (ofAccount.includes(operation)) return {};
    // Usually, a header of the request says whose data is changed; that is `person`. When a POST request creates or
    // changes a connection with a doctor, the person is in the body instead.
    const owner = method === 'POST' && ofConnection.includes(operation) ? (body.childId ?? 'martha') : person;
    const { fate } = this;
    // Reset before the change is made, so only one request fails and a repeated attempt succeeds.
    this.fate = undefined;
    // Noted before the outcome is known, so a request whose change is never saved is listed too.
    this.changes.push([owner, `${method} ${path}`]);
    // With "away" the records stay as they are. With "lost" they are changed here, and the throw
    // below then hides that from the application.
    const reply = fate === 'away' ? undefined : this.#change(this.records[owner as Id], operation, ids, method, body);
    if (fate) throw 504;
    return reply;
  }

  /**
   * The path has the form "one/id", "where/condition", or, for images, just the id. The condition
   * isn't evaluated as a whole: only a search for inactive records is told apart.
   */
  #read(own: Record<string, Stored[]>, operation: string, [verb = '', id]: string[]): unknown {
    if (operation === 'getFamilyMembers') return { subAccounts: [] };
    const list = own[operation] ?? [];
    if (verb === 'one') return list.find(({ _id }) => _id === id) ?? null;
    if (operation === 'image' && verb !== 'where') return list.find(({ _id }) => _id === verb);
    // A search for "isActive":false finds nothing. Any other gives the records that aren't marked
    // as ended; images have no isActive, so they are kept.
    return id?.includes('"isActive":false') ? [] : list.filter(({ isActive }) => isActive !== false);
  }

  /**
   * Changes the records in place and returns what the service would reply. An id that this person
   * doesn't have ends in a 404, thrown by found.
   */
  #change(own: Record<string, Stored[]>, operation: string, ids: string[], method: string, body: Stored): unknown {
    // Counted for each change, even one that needs no new id. If a deletion comes first, a record
    // added after it is "new-2".
    const _id = `new-${++this.#ids}`;
    if (operation === 'createFullCondition') {
      const condition = { _id, isActive: true, notes: [], ...times, ...body };
      own.condition!.push(condition);
      // The treatment exists only in the reply and isn't added to the records. For the first
      // change, its id is "t-new-1" and it points to condition "new-1".
      return { condition, treatment: { _id: `t-${_id}`, conditionId: _id, items: [], isActive: true, ...times } };
    }
    // Empties the list and goes on: no list is called removeProtocol, so the general reply below
    // is returned.
    if (operation === 'removeProtocol') own.installedProtocols = [];
    if (operation === 'installProtocol') return { _id, protocolKey: ids[0] };
    const [parent, name] = children[operation] ?? [];
    // For a nested kind, shift takes the parent's id away, so ids[0] below is the id of the record
    // itself. With "symptom/sofie-c/sofie-s", the list is the symptoms of sofie-c and ids[0] is
    // "sofie-s". For other kinds, ids[0] is the record's id from the start.
    const list = parent ? found(own[parent]!, ids.shift())[name!] : own[operation];
    // Operations without a list of their own, such as connectDoctorForShare, store nothing. They
    // still count, because answer has already noted them with their person.
    if (!list) return { _id, ...body, profile: {} };
    if (method === 'POST') {
      // The body comes last, so an id or date that the application sends wins over the generated
      // one.
      const added = { _id, ...times, ...body };
      list.push(added);
      return added;
    }
    const record = found(list, ids[0]);
    if (method === 'DELETE') list.splice(list.indexOf(record), 1);
    return method === 'DELETE' ? '' : Object.assign(record, body);
  }
}

/**
 * Turns a missing record into a 404 instead of returning undefined, so callers can change the
 * result without a check.
 */
function found(list: Stored[], id?: string): Stored {
  const record = list.find(({ _id }) => _id === id);
  if (!record) throw 404;
  return record;
}

const ofConnection = ['connectDoctorForShare', 'share'];

/** requests that change data of the whole account, or change nothing */
const ofAccount = ['validateProfileFields', 'confirmOrdavioAppointment'];

/** Opens a simulated application that shows the mother or her daughter. `onWait` is called at each moment at which
 *  the user could switch to the other person. */
async function open(shown: Id, onWait: () => void) {
  // Every call gets its own service, storage and services, so nothing carries over from one run to
  // the next.
  const service = new PlayedService();
  // Collects messages to the user and reported errors. They are part of the compared result, so a
  // switch must not cause an extra message or swallow one.
  const said: string[] = [];
  const storage = new FakeStorage();
  // The globals are replaced before any service is built, so that none of them meets the storage
  // of an earlier run.
  vi.stubGlobal('localStorage', storage);
  vi.stubGlobal('sessionStorage', new FakeStorage());
  vi.stubGlobal('location', new URL('https://app.example/m/'));
  vi.stubGlobal('reportError', (error: unknown) => said.push(String(error)));
  vi.stubGlobal('clientConfig', { featureSettings: { largeDbItems: [] } });
  const send = async (address: string, method: string, headers: Record<string, string>, body?: unknown) => {
    const path = decodeURIComponent(new URL(address, location.href).pathname.replace('/api/v1/', ''));
    // A request without this header is for the account holder.
    const person = (headers['X-Vemora-Profile'] ?? 'martha') as Id;
    // Lets the code that sent the request run on to its next wait before the service answers, as
    // with a real network.
    await Promise.resolve();
    try {
      // Only JSON text is parsed. The form data of an upload isn't a string, so it counts as an
      // empty body.
      const reply = service.answer(path, method, person, typeof body === 'string' ? JSON.parse(body) : {});
      return Response.json(structuredClone(reply ?? null));
    } catch (status) {
      if (typeof status !== 'number') throw status;
      return new Response('', { status });
    } finally {
      // Runs after success and failure alike, and before the caller gets the response. A switch
      // made here is therefore in force when the application handles the reply, which is the
      // moment when it could take the wrong person. Reads count as well as changes.
      onWait();
    }
  };
  vi.stubGlobal('fetch', (address: string, { body, headers, method }: RequestInit) =>
    send(address, method!, headers as Record<string, string>, body),
  );
  vi.stubGlobal(
    'XMLHttpRequest',
    class {
      upload = {};
      status = 0;
      responseText = '';
      onloadend = () => {};
      readonly #headers: Record<string, string> = {};
      #address = '';
      open = (_method: string, address: string) => {
        this.#address = address;
      };
      setRequestHeader = (name: string, value: string) => {
        this.#headers[name] = value;
      };
      async send() {
        // This send is the function above, not the method it is called in.
        const response = await send(this.#address, 'POST', this.#headers);
        // The reply is wrapped in an array, as for a list of uploaded files: one file gives a list
        // with one record. Status and text must be set before onloadend, whose handler reads them.
        Object.assign(this, { status: response.status, responseText: `[${await response.text()}]` });
        this.onloadend();
      }
    },
  );
  // Answers each question with yes. The switch can happen while the question is still open,
  // because onWait runs before the answer is returned.
  const asked = async () => {
    await Promise.resolve();
    onWait();
    return true;
  };
  const guard = <Value>(work: Promise<Value>) => work;
  const view = () => ({}) as never;
  const services: Services = fakeServices({
    app: { bind: () => () => {} } as never,
    appState: new AppState(),
    dialogs: {
      checkForOffline: () => false,
      showConfirm: asked,
      showConfirmWithOptions: asked,
      showMessage: async (error) => void said.push(String(error)),
    },
    doctorService: {
      // Reads services.requests when it is called, not here, since that service is created further
      // down.
      connectDoctor: ({ originalShare }) => services.requests.postJSON('connectDoctorForShare', originalShare),
      createDoctorShare: (() => ({})) as never,
      findConnectedDoctor: async () => undefined,
      prepareDoctorDetails: (originalShare) => ({ originalShare }) as DoctorRecord,
    },
    imageFileUpload: {
      fileUploadElement: { files: [new File(['…'], 'rash.jpg')] } as never,
      getUploadData: () => new FormData(),
      selectUploadImages: async () => void (await asked()),
    },
    loadingTool: {
      guardSlowDelete: guard,
      guardSlowRead() {},
      guardSlowSave: guard,
      savingProgress: 0,
      tellDeleted() {},
      tellSaved() {},
    },
    nativeShell: { device: { system: 'ios' } as never },
    navigation: {
      goBack() {},
      guardSlowOpening: (fetching) => fetching,
      guardSlowPromise: async (work) => void (await work),
      waitForCurrentView: async () => {},
    },
    page: { isNativeShell: false, storage },
    profileNames: { editViewModel: ProfileEditViewModel, specific: new ProfileSpecificFields() },
    reports: { trackError: (error) => expect.fail(String(error)) },
    sectionService: { currentSection: 'messages', forgetOpenViews() {}, getDepth: () => 1 },
    site: {
      apiRoot: '/api/v1/',
      apiUrl: (path) => `/api/v1/${path}` as const,
      isOnLine: () => true,
      root: 'https://app.example',
    },
    user: {
      canWrite: true,
      customData: { protocolsEnabled: true },
      dates: { activeConditions: NOON, images: NOON, installedProtocols: NOON, profile: NOON },
      getFeatureFlag: async () => undefined,
      getUserPrivateData: () => ({ publicKey: 'key' }) as never,
      getUserPrivateKey: () => 'key',
      id: 'martha',
      isShare: false,
      recognized: async () => {},
    },
    verifiedDoctorService: { getCurrentCountry: () => 'gb' },
    viewService: {
      bindView: view,
      closeView() {},
      getCurrentViewId: () => undefined as never,
      getCurrentViewModel: () => undefined,
      isBound: () => false,
      getViewModel: () => undefined,
      leave: () => true,
      navigateToView: view,
      rememberView: () => () => true,
      unsavedChangesOf: (() => ({ discardChanges() {} })) as never,
    },
    weightHeightService: new WeightHeightService(valueConverter),
    windowService: { addOwn() {} } as never,
  });
  services.activeProfileService = new ActiveProfileService(services);
  // The person is set before the services below are built and before anything is loaded, so the
  // first lists already belong to that person.
  services.activeProfileService.setId(shown);
  services.storageService = new StorageService(services);
  services.cacheService = new CacheService(services);
  services.requests = new Requests(services);
  serveWhoIsShown(services);
  // Asks for the lists of whoever is shown at the time of the call. Bound to the change of profile
  // below, it replaces the promises of one person by those of the other.
  const readLists = () => {
    const { condition, treatment } = services.server;
    services.user.data = {
      activeConditions: condition.getWhere({ isActive: true }),
      activeTreatments: treatment.getWhere({ isActive: true }),
      oldConditions: Promise.resolve([]),
      oldTreatments: Promise.resolve([]),
    };
  };
  readLists();
  services.activeProfileService.bind('activeProfileChanged', readLists);
  const modules: object[] = [];
  // Looks a module up when asked. The modules are added to this object only after both are built,
  // so a lookup inside their constructors would find nothing.
  services.moduleService = { bind() {}, getModuleByName: (name: string) => modules[name as never] } as never;
  services.profileService = new ProfileService(services);
  services.profileBindingService = new ProfileBindingService(services);
  services.conditionRecords = new ConditionRecords(services);
  services.treatmentRecords = new TreatmentRecords(services);
  services.reminderService = new ReminderService(services);
  services.imageService = new ImageService(services);
  services.imageBindingService = new ImageBindingService(services);
  services.protocolService = new ProtocolService(services);
  services.shareList = new LastItemCache(services, 'shares', 'share');
  services.shareService = new ShareService(services);
  services.messageController = new MessageController(services, { bind() {} } as never);
  const condition = new ConditionModule(services);
  const treatment = new TreatmentModule(services);
  Object.assign(modules, { condition, treatment });
  const { active } = services.conditionRecords;
  await Promise.all([active.refresh(), services.treatmentRecords.active.refresh(), services.profileService.profile()]);
  // The changes of conditions work on the current one, so it is chosen here in place of a tap by
  // the user.
  condition.currentEntity = active.items[0];
  return { condition, said, service, services, treatment };
}

type Device = Awaited<ReturnType<typeof open>>;

interface Write<Screen = unknown> {
  what: string;
  /** The change is possible only for the account holder. */
  isOwn?: boolean;
  /** Opens the screen in which the change is made. The change must go to the person for whom the screen was opened,
   *  even if the user switches to another family member before `press`. */
  open?(device: Device, person: Id): Screen | Promise<Screen>;
  /**
   * Called with the screen that open returned, or with undefined if the row has no open.
   */
  press(device: Device & { screen: Screen }, person: Id): Promise<unknown>;
  fate?: PlayedService['fate'];
}

/**
 * Checks that press takes the kind of screen that open returns, then drops that type so that rows
 * with different screens fit in one list.
 */
const row = <Screen>(write: Write<Screen>) => write as Write;

const lab = (what: string, press: (labs: LabResultsService, person: Id) => Promise<unknown>) =>
  row<LabResultsService>({
    what,
    // The service is created for the profile that is current on opening, and press uses that same
    // one after a switch.
    open: ({ services }) => new LabResultsService(services, services.profileService.current),
    press: ({ screen }, person) => press(screen, person),
  });

/** Goes through all steps of a wizard. `answer` fills in each step. */
const walk = <Step>(wizard: StepWizard, { viewService }: Services, answer: (step: Step) => void) =>
  new Promise<WizardContext>((resolve) => {
    wizard.bind('done', ({ result }) => resolve(result));
    viewService.navigateToView = ((_view: object, step: Step) => {
      // The answer comes a moment later, so that navigateToView has returned to the wizard before
      // the step is filled in.
      void Promise.resolve().then(() => answer(step));
    }) as never;
    wizard.start({});
  });

const date = new Date(NOON);
/**
 * Has the id of the stored lab test, whose value is 20, so saving it as 31 is a real change.
 */
const ferritin = { id: 1, value: '31' };
/**
 * Only a share for the daughter has a childId. Without one, the simulated service counts it as the
 * mother's.
 */
const shareOf = (person: Id) => ({
  associatedDoctor: { doctorId: 'd' },
  ...(person === 'sofie' && { childId: person }),
});

/** Every way in which the application can change a person's data. */
const writes: Write[] = [
  row<ProfileEditViewModel>({
    what: 'the form of the profile',
    // The allergy is entered before the press, so a switch at moment -1 meets a form with unsaved
    // input.
    async open({ services: { profileBindingService } }) {
      await profileBindingService.onEditProfile();
      profileBindingService.editViewModel!.addAllergy('Pollen');
      return profileBindingService.editViewModel!;
    },
    press: ({ screen }) => screen.onDone(),
  }),
  row<ConfirmAppointmentViewModel>({
    what: 'what a booking asks for',
    async open({ services }) {
      const info = { appointment: { video: true }, appointmentDate: '', doctor: {} };
      const form = new ConfirmAppointmentViewModel(services, info as never, {} as never);
      await form.fillForm();
      return Object.assign(form, { personalEmail: 'a@example.com', phoneNumberText: '1' });
    },
    press: ({ screen }) => screen.onConfirm(),
  }),
  {
    what: 'a single value',
    press: ({ services }) => services.profileService.updateProfile('pulseRate', 72, true),
  },
  row<AddVitalViewModel>({
    what: 'a vital sign',
    open: ({ services }) =>
      Object.assign(new AddVitalViewModel(services, vitals.pulseRate, false), { entries: ['72'] }),
    press: ({ screen }) => screen.onVitalAddedTapped(),
  }),
  {
    what: 'a new condition',
    press: ({ condition }) =>
      condition.createEntity({ name: 'Cold', severity: 3, startDate: NOON, symptoms: [], treatments: [] }),
  },
  {
    what: 'the end of a condition',
    press: ({ condition }) => condition.markEntityAsCompleteFinal(condition.currentEntity!, date),
  },
  { what: 'a condition that is deleted', press: ({ condition }) => condition.deleteClientEntity() },
  { what: 'a condition that can’t be deleted', press: ({ condition }) => condition.deleteClientEntity(), fate: 'away' },
  {
    what: 'two quick changes of a condition',
    // Both requests start before either is answered, so a switch after the first reply falls
    // between the two changes. The order in which they are sent is compared too.
    press: ({ condition }) => Promise.all([condition.changeEntitySeverity(4), condition.changeEntitySeverity(5)]),
  },
  { what: 'a change whose answer is lost', press: ({ condition }) => condition.changeEntitySeverity(4), fate: 'lost' },
  { what: 'a new symptom', press: ({ condition }) => condition.createChildEntity({ name: 'Fever', isActive: true }) },
  {
    what: 'a new symptom whose answer is lost',
    press: ({ condition }) => condition.createChildEntity({ name: 'Fever', isActive: true }),
    fate: 'lost',
  },
  { what: 'a new note', press: ({ condition }) => condition.createNote(condition.currentEntity!, { text: 'Better' }) },
  { what: 'a new medicine', press: ({ treatment }) => treatment.createChildEntity({ name: 'Drops', isActive: true }) },
  row<FoundItem>({
    what: 'the hours of a medicine',
    // Keeps the treatment's id with the item, so the press doesn't have to look up which treatment
    // is current by then.
    open: ({ treatment: { currentEntity } }) => ({ ...currentEntity!.items[0]!, treatmentId: currentEntity!._id }),
    press: ({ screen, treatment }) => treatment.changeItem({ scheduledTimes: [NOON] }, screen),
  }),
  {
    what: 'a dose that was taken',
    // Takes the treatment and its item at once on pressing, before the first wait.
    press({ services, treatment }) {
      const { _id: treatmentId, items } = treatment.currentEntity!;
      return services.reminderService.answer([{ treatmentId, item: items[0]!, date, number: 0 }], false);
    },
  },
  lab('a new lab test', (labs) => labs.addTest({ id: 2, name: 'Iron' }, ferritin, date)),
  lab('a new lab panel', (labs) => labs.addPanel({ id: 3, name: 'Blood', values: [ferritin] })),
  lab('a lab value', (labs, person) => labs.updatePanelValues(`${person}-l`, ferritin, date)),
  lab('a lab result that is deleted', (labs, person) => labs.deleteLabResult(`${person}-l`)),
  lab('a lab sheet', (labs) => labs.addCustomPanel([ferritin], date, { name: '', panel: 'Sheet', values: [] })),
  lab('a lab sheet that is changed', (labs, person) => labs.updateCustomPanel([ferritin], `${person}-l`)),
  row<ImageDetailsViewModel>({
    what: 'the details of a document',
    async open({ services }) {
      const [image] = await services.imageService.getImages();
      return Object.assign(new ImageDetailsViewModel(services, image!, () => {}), { description: 'Rash' });
    },
    press: ({ screen }) => screen.onDone(),
  }),
  {
    what: 'two quick changes of a document',
    press: ({ services: { imageService } }, person) =>
      Promise.all(['A', 'B'].map((description) => imageService.updateImage(`${person}-d`, { description }))),
  },
  {
    what: 'a document that is deleted',
    press: ({ services }, person) => services.imageBindingService.deleteImage({ _id: `${person}-d` } as ImageRecord),
  },
  { what: 'an upload', press: ({ services }) => services.imageService.saveNewRawImage(new File(['…'], 'arm.jpg')) },
  row<DesktopUploadViewModel>({
    what: 'the code for pictures from a computer',
    async open({ services }) {
      const opened: DesktopUploadViewModel[] = [];
      // Catches the view model that would be shown, since its creation is hidden inside
      // DesktopUpload.
      services.viewService.navigateToView = ((_view: object, screen: DesktopUploadViewModel) =>
        opened.push(screen)) as never;
      new DesktopUpload(services).navigateToDesktopUpload();
      return opened[0]!;
    },
    // Only raises the event and doesn't wait for the request that follows. The pause for
    // background work in play covers it.
    press: async ({ screen }) => void screen.trigger('requestCode', {}),
  }),
  {
    what: 'the answers of a new case',
    isOwn: true,
    // Picks the answer by the property that the step asks for, so the order of the questions
    // doesn't matter.
    press: ({ services }) =>
      walk(new AdditionalQuestionsWizard(services), services, (step: AdditionalQuestionViewModel) =>
        step.onSelect({ value: { askForMyself: true, sex: 2, birthYear: 1980 }[step.questionInfo.property] }),
      ),
  },
  {
    what: 'the photos of a new case',
    press: async ({ services }) => {
      const take = (step: SelectPhotoViewModel) => void step.takePhoto();
      const { imagePromises } = await walk(new DermaImagesWizard(services), services, take);
      // The wizard can be done while photos are still being uploaded, so the uploads are awaited
      // separately.
      await Promise.all(imagePromises as Promise<unknown>[]);
    },
  },
  { what: 'a new app', press: ({ services }) => services.protocolService.installTabProtocol({ key: 'back' }) },
  {
    what: 'what is entered in an app',
    press: ({ services }, person) => services.protocolService.recordItems(`${person}-a`, [{ type: 'pain' } as never]),
  },
  {
    what: 'news of an app that were read',
    press: ({ services }, person) => services.protocolService.readNotifications(`${person}-a`),
  },
  {
    what: 'an app that is removed',
    press: ({ services }, person) =>
      services.protocolService.removeProtocol({ _id: `${person}-a`, protocolKey: 'diary' } as InstalledProtocol),
  },
  row<DoctorRecord>({
    what: 'a plan from the page of a doctor',
    open: (_device, person) =>
      ({ originalShare: { _id: 's', ...shareOf(person) }, shareId: 's', subscriptionDef: {} }) as DoctorRecord,
    press: ({ screen, services }) => services.messageController.subscribeDoctor(screen),
  }),
  row<Share>({
    what: 'a request to a doctor',
    open: (_device, person) => shareOf(person) as Share,
    press: ({ screen, services }) => services.shareService.saveNewShare(screen),
  }),
];

/** Returns what the screens contain about the person shown. */
const read = async ({ conditionRecords, imageService, profileService, protocolService }: Services) => {
  const [profile, ...lists] = await Promise.all([
    profileService.profile(),
    conditionRecords.active.refresh(),
    imageService.getImages(),
    protocolService.getInstalledProtocols(),
  ]);
  // Facts are plain strings, so records can be compared by content rather than by identity.
  return [profile!, ...lists.flat()].map(factsOf);
};

/**
 * A field that a record lacks becomes null: a condition gives ["martha-c",null,null,null,3]. Lab
 * results and notes aren't among the facts; changes to them are compared through the records.
 */
const factsOf = ({ _id, allergies, description, pulseRate, severity }: Stored) =>
  JSON.stringify([_id, allergies, description, pulseRate, severity]);

/** Makes a change for the person `shown`. Meanwhile, the application can switch to the other person and back. */
async function play(
  { fate, open: openScreen, press }: Write,
  shown: Id,
  /** Moment at which the other person is shown: -1 is before the press, 0 is right after it, 1 is after the first reply
   *  or answered question, and so on. */
  moment = Number.POSITIVE_INFINITY,
  /** number of such moments that pass before `shown` is shown again */
  stay = Number.POSITIVE_INFINITY,
) {
  // NaN stays NaN when counted up and equals nothing, so requests made while the application is
  // being opened cause no switch. It also keeps pass from using activeProfileService before it is
  // assigned below.
  let waits = Number.NaN;
  const pass = () => {
    waits++;
    // With moment 1 and stay 2, the other person appears when the count reaches 2, at the first
    // reply, and the first person returns at 4.
    if (waits === moment + 1) activeProfileService.setId(shown === 'martha' ? 'sofie' : 'martha');
    if (waits === moment + 1 + stay) activeProfileService.setId(shown);
  };
  const device = await open(shown, pass);
  const { said, service, services } = device;
  const { activeProfileService } = services;
  // Loads everything once, so that caches are filled before the change and an outdated one would
  // show up at the end.
  await read(services);
  // Each switch makes the screens load again, as in use. These reads run alongside the change, and
  // their replies count as moments too.
  activeProfileService.bind('activeProfileChanged', () => void read(services));
  const screen = await openScreen?.(device, shown);
  // Set after the screen is open, so that the failure hits the press and not something sent while
  // opening.
  service.fate = fate;
  waits = -1;
  // Brings the count to 0, the moment before the press.
  pass();
  const pressed = press({ ...device, screen }, shown);
  // Brings the count to 1: the press has run up to its first wait, and no reply has arrived yet.
  pass();
  // A failed change is noted rather than thrown, because some rows are meant to fail and must then
  // fail alike in each run.
  await pressed.catch((error) => said.push(String(error)));
  // Waits for work that the application does in the background after the press.
  await new Promise((resolve) => setTimeout(resolve));
  // Taken before the reads below, which would add to the count. The clone keeps the state at this
  // point, whatever those reads set off.
  const [count, { changes, records }] = [waits, structuredClone(service)];
  waits = Number.NaN;
  // Shows the first person again, whoever was shown last, so that the screens are compared with
  // that person's records.
  activeProfileService.setId(shown);
  const seen = await read(services);
  const { condition, image, installedProtocols, profile } = records[shown];
  const stored = [condition, image, installedProtocols, profile].flatMap((list) => list!.map(factsOf));
  // What is stored but not on the screens, such as a change that a cache missed. It needn't be
  // empty, since an ended condition isn't in the active list; it only has to be the same as
  // without a switch.
  const unseen = stored.filter((facts) => !seen.includes(facts));
  return { result: { changes, records, said, unseen }, waits: count };
}

beforeEach(() => {
  // Only Date is faked: play needs a real setTimeout to wait for background work.
  vi.useFakeTimers({ now: date, toFake: ['Date'] });
  // A constant id keeps requests and records equal from run to run.
  vi.stubGlobal('crypto', { randomUUID: () => 'uuid' });
  vi.stubGlobal('navigator', {});
});

test.each(writes)('$what: stored for its own person, whoever is shown meanwhile', async (write) => {
  for (const shown of write.isOwn ? (['martha'] as const) : (['martha', 'sofie'] as const)) {
    const { result, waits } = await play(write, shown);
    // Also fails if nothing was changed at all, because an empty set isn't equal to a set with one
    // person.
    expect(new Set(result.changes.map(([person]) => person))).toEqual(new Set([shown]));
    // Without a screen opened beforehand, a switch before the press would rightly change the other
    // person's data, so such rows start at 0. With a screen and 5 counted moments, this tries -1
    // to 4, each with four lengths of stay.
    for (let moment = write.open ? -1 : 0; moment < waits; moment++)
      for (const stay of [Number.POSITIVE_INFINITY, 1, 2, 4])
        expect((await play(write, shown, moment, stay)).result, `${shown}, ${moment} + ${stay}`).toEqual(result);
  }
});

test('all that can be changed of a person is tried here', async () => {
  const tried = new Set<string>();
  for (const write of writes)
    for (const [, request] of (await play(write, 'sofie')).result.changes) tried.add(request.split(/[ /]/)[1]!);
  // Not tested: the service itself writes the first four kinds, and the last two belong to the whole account.
  const others = ['treatment', 'action', 'treatmentEfficiency', 'vitalArchive', 'feedback', 'message'];
  // The names come from the application's own declarations, so a service added there fails this
  // test until a row above uses it or it is listed as an exception.
  const kinds = allServices(declarations).map(({ info }) => info.name);
  const untried = [...kinds, ...operationsOfPerson].filter((name) => !tried.has(name) && !others.includes(name));
  expect(untried).toEqual([]);
});
