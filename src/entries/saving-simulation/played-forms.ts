/*
 * Provides a fake device with a single stored record, and a table of the forms that edit such a
 * record. A row opens its form on a copy of the record, and the form reads and saves through the
 * fake services of `device`. These lead to one `read` and one `write`, which pass through a
 * `Line`, so the caller decides whether and when a request takes effect. The rows also tell where
 * a typed text is found in the form and in the record, so that a simulation can treat all forms
 * alike. Two small classes make times and weights look like such texts.
 */
import { expect, vi } from 'vitest';
import { ConfirmAppointmentViewModel } from '../../booking/confirmation/confirm-appointment-view-model';
import { ImageDetailsViewModel } from '../../documents/screens/details/image-details-view-model';
import { PdfBoxesForm } from '../../documents/screens/document/pdf-boxes-form';
import { ProfileEditViewModel } from '../../profile/edit/profile-edit-view-model';
import { FamilyMemberEditViewModel } from '../../profile/family/edit/family-member-edit-view-model';
import { CataloguePanelViewModel } from '../../profile/labs/panel/catalogue-panel-view-model';
import { CustomPanelViewModel } from '../../profile/labs/panel/custom-panel-view-model';
import type { StoredPanelViewModel } from '../../profile/labs/panel/stored-panel-view-model';
import { LabTestViewModel } from '../../profile/labs/test/lab-test-view-model';
import { ProfileService } from '../../profile/profile-service';
import { valueConverter } from '../../profile/rules/value-converter';
import { NotificationSettingsViewModel } from '../../profile/settings/notifications/notification-settings-view-model';
import { ProfileSpecificFields } from '../../profile/specific/profile-specific-fields';
import { WeightHeightService } from '../../profile/weight-height/weight-height-service';
import { ConditionNoteViewModel } from '../../records/conditions/notes/condition-note-view-model';
import { TreatmentDetailsViewModel } from '../../records/treatments/creator/treatment-details-view-model';
import { AddVitalViewModel } from '../../records/vitals/add/add-vital-view-model';
import { vitals } from '../../records/vitals/model/vitals';
import { fakeServices } from '../../shell/fake-services';
import { saveOwnChanges } from '../../shell/forms/record-form';
import { unitConverter } from '../../shell/helpers/unit-converter';
import { plainCopy } from '../../toolkit';
import { store } from '../played-vitals';

// biome-ignore lint/suspicious/noExplicitAny: each form has a record of its own
type Stored = Record<string, any>;

/** Connection over which requests reach the service. */
export interface Line {
  /**
   * Called before the record is copied. If it throws, the form's read fails and returns nothing.
   */
  read(): void;
  /** `store` is what the service does with the request */
  write(store: () => void): void;
}

/** Simulates a device whose server has a single record. All functions that read something for a form return this
 *  record. */
export function device(record: Stored, line: Line = { read() {}, write: (store) => store() }) {
  // Returns a copy, so that a form can change the record only by saving.
  const read = vi.fn(async () => {
    line.read();
    return plainCopy(record) as never;
  });
  // Copies the changes before they reach the line, because the line may store them later, when the
  // form has already changed its own object. The answer is a copy of the record as it is right
  // after `line.write`. If the line delays the store, the answer still has the old values.
  const write = vi.fn(async (changes: Stored) => {
    const sent = plainCopy(changes);
    line.write(() => void store(record, sent));
    return plainCopy(record) as never;
  });
  // Agrees to every question unless a caller replaces it in `services`, as `OpenForm` does to let
  // the patient refuse.
  const showConfirmWithOptions = vi.fn(async (_question: { message: string }) => true);
  // Whichever service a form uses, its requests end in the same `read` and `write`. By default, an
  // error message fails the test at once, so a simulation with a bad connection must replace
  // `showMessage`.
  const services = fakeServices({
    activeProfileService: { getId: () => null, isMainProfileActive: () => true, setHasFamilyMembers() {} },
    cacheService: { getFromCache: async () => null, restoreToCache: async () => {} },
    dialogs: { showConfirmWithOptions, showMessage: (error) => expect.fail(String(error)) },
    doctorService: { createDoctorShare: (() => ({})) as never },
    familyService: { readMember: read, _saveFamilyMember: write },
    imageService: { readImage: read, updateImage: (_id, changes) => write(changes) },
    labCatalogue: { fetchPanelItems: async () => ({ children: [hb, mcv] }) as never },
    loadingTool: { guardSlowSave: (work) => work, tellSaved: () => {} },
    navigation: { guardSlowPromise: async (work) => void (await work), waitForCurrentView: async () => {} },
    profileBindingService: {
      // A call without a changed profile still counts as a request: it sends an empty change
      // through the line.
      onEditProfileDone: ({ updatedProfile }) => write(updatedProfile ?? {}),
    },
    profileNames: { specific: new ProfileSpecificFields() },
    profileService: {
      bind: (() => () => {}) as never,
      getDefaultCountryCode: () => '+44',
      // This function and `profile` copy the record without asking the line, so they answer even
      // when requests fail. `readParentProfile` and `readStoredProfile` use the connection.
      parentProfile: async () => plainCopy(record),
      profile: async () => plainCopy(record),
      readParentProfile: read,
      readStoredProfile: read,
      updateParentProfileEntity: write,
      updateProfileEntity: write,
    },
    reports: { trackError() {} },
    requests: { postJSON: (async () => ({})) as never },
    server: {
      profile: {
        // Wraps the single record in a list, because this call returns all profiles.
        getAll: async () => [await read()],
        updateOne: (_id: string, fields: Stored) => write(fields),
      } as never,
    },
    site: { isOnLine: () => true },
    user: { canWrite: true, dates: {}, getFeatureFlag: async () => undefined, getUserPrivateKey: () => '' },
    verifiedDoctorService: { getCurrentCountry: () => 'gb' },
    viewService: {
      getCurrentViewModel: () => undefined,
      leave: () => true,
      unsavedChangesOf: (() => ({ discardChanges() {}, showUnsavedChangesDialog() {} })) as never,
    },
    weightHeightService: new WeightHeightService(valueConverter),
  });
  const labs = {
    readResult: read,
    // Accepts one value or a list: `[values].flat()` turns `a` into `[a]` and leaves `[a, b]` as
    // it is. The date is stored as text, like the `dateCreated` of the records below.
    updatePanelValues: (_id: string, values: object, date: Date) =>
      write({ values: [values].flat(), dateCreated: date.toISOString() }),
    // Sends only the values, so the stored date stays as it is.
    updateCustomPanel: (values: object[]) => write({ values }),
  };
  return { labs: labs as never, read, services, showConfirmWithOptions, write };
}

type Device = ReturnType<typeof device>;

/**
 * The ids are the positions in the list, 0 and 1, and must match the ids in `panel`. `device` can
 * use both names although they are defined below it, because it reads them only when the catalogue
 * is asked.
 */
const [hb, mcv] = ['Haemoglobin', 'MCV'].map((component, id) => ({ id, loinc: { component } })) as [object, object];
const date = '2026-03-05T09:00:00.000Z';
/**
 * The order matters: the rows below type into the second value, and the other device changes the
 * first.
 */
const panel = (haemoglobin: string, volume: string) => ({
  values: [
    { id: 0, name: 'Haemoglobin', value: haemoglobin },
    { id: 1, name: 'MCV', value: volume },
  ],
});
const martha = { _id: 'p1', firstName: 'Martha', lastName: 'Jensen', patientPhone: { code: '44', phoneNumber: '1' } };
const measures = { weight: null, weightUnit: 1, height: null, heightUnit: 1 };
const blood = { bloodType: 'A', rhesusFactor: 0 };
const rila = (code: string) => ({ id: 'r', name: 'RILA', code });
const mails = { notifyByEmail: true, notificationEmail: 'ana@example.com' };
const linked = { ordavio: [{ site: 'a', siteLocation: 'gb' }] };
const flags = { email_confirm: false, email_remind: false, sms_remind: false, email_review: false, synced: true };
const tablets = { _id: 'i', name: 'Tablets', type: 1, dateCreated: date, symptoms: [], recurrence: { weeklyDays: [] } };
const week = { patternType: 1, dailyType: 1, days: 1, weeks: 1, weeklyDays: [] };
const daily = { ...week, rangeType: 2, endAfter: 10, endBy: '2030-06-01T20:00:00.000Z' };
/**
 * Puts the boxes below each other, 20 apart, so the first has `top` 0 and the second has `top` 20.
 * All boxes are in the first list of `elementsEdit`. Different positions keep boxes with the same
 * text apart.
 */
const boxes = (...words: string[]) => {
  const place = { width: 200, height: 18, left: 10, fontSize: 16 };
  return {
    docPdfData: { elementsEdit: [words.map((text, index) => ({ type: 'text', ...place, top: 20 * index, text }))] },
  };
};
/**
 * Shared by the rows for lab values, whose forms are all saved with `finish`.
 */
const lab = (form: { finish(): Promise<void> }) => form.finish();

/** Place of a text: the object that contains it, and the name of the object's field. */
type Place = [holder: object | undefined, name: string];

/** Lets the simulation use a field that contains a time of day as if it were a text field. The simulation enters texts
 *  such as "mine7@example.com" in all forms, but this field can only store a time. So this class converts the text to a
 *  time, and back when the field is read: "mine7@example.com" becomes 03:07, and "theirs7@example.com" becomes
 *  15:07. */
class HourAsText {
  /**
   * `write` gets a new time and must store it itself, because the setter never changes the object
   * in `time`. The getter reads `time` as it was at construction, so the rows create a new
   * instance for each access.
   */
  constructor(
    private readonly time: Date,
    private readonly write: (time: Date) => unknown,
  ) {}

  get text(): string {
    // Any hour other than 3 and 15 counts as the text from before the first change. At 09:00 local
    // time, the text begins with "first0".
    const who = { 3: 'mine', 15: 'theirs' }[this.time.getHours()] ?? 'first';
    return `${who}${this.time.getMinutes()}@example.com`;
  }

  set text(text: string) {
    // Throws if the text doesn't begin with small letters followed by digits, so an empty text
    // can't be entered here.
    const [, who, minutes] = /^([a-z]+)(\d+)/.exec(text)!;
    const time = new Date(this.time);
    // Unknown words get hour 9, so putting back "first0" gives 09:00 again. The number must stay
    // below 60: "mine60" would become 04:00 and be read as "first0".
    time.setHours({ mine: 3, theirs: 15 }[who!] ?? 9, Number(minutes));
    this.write(time);
  }
}

/** The simulation enters the same kind of text in all forms, such as "mine7@example.com". A field for a weight accepts
 *  only numbers. So this class turns each text into a weight and back: "mine7@example.com" is 107 kg, and
 *  "theirs7@example.com" is 207 kg. */
class WeightAsText {
  constructor(
    private readonly read: () => number,
    private readonly write: (weight: number) => unknown,
  ) {}

  get text(): string {
    const weight = this.read();
    // The hundreds tell who entered the weight, and the rest is the number. A weight of 70 is
    // "first70", and 207 is "theirs7". Numbers must stay below 100, because "mine100" would become
    // 200 and be read as "theirs0".
    const who = ['first', 'mine', 'theirs'][Math.floor(weight / 100)];
    // Zero or an entry that isn't a number gives an empty text, as an empty field does in the
    // other forms.
    return weight ? `${who}${weight % 100}@example.com` : '';
  }

  set text(text: string) {
    const [, who, kilos] = /^([a-z]+)(\d+)/.exec(text)!;
    // Adds nothing for "first", so "first70" becomes 70 again when the patient puts back the old
    // value.
    this.write(Number(kilos) + ({ mine: 100, theirs: 200 }[who!] ?? 0));
  }
}

interface Case<Form> {
  /**
   * The class of the form. `OpenForm` writes its name into the steps.
   */
  form: { prototype: Form };
  record: Stored;
  /**
   * May return a promise, because some forms must load their values before anyone can type.
   * Callers therefore have to await it.
   */
  open(record: Stored, device: Device): Form | Promise<Form>;
  /** where a typed text is stored, in the form and in the record */
  text: [inForm: (form: Form) => Place, inRecord: (record: Stored) => Place];
  /** fields of the record that another device changes while the form is open */
  there: Stored;
  /** changes something in the form */
  enter(form: Form): unknown;
  /**
   * Must settle when the form has finished saving, because the simulation checks the outcome after
   * it.
   */
  save(form: Form): Promise<unknown>;
  /** fields that the record must have in the end, after the changes of both devices */
  both: Stored;
  /** For the test in which both devices change the same field. The first entry is the change made on the other device.
   *  The second is a text that the form's question must contain in this test; `question` is for the simulation. */
  typed?: [there: Stored, words: string];
  /** Words that must be in the question that the form asks before it replaces a stored value. Undefined if the question
   *  quotes the stored text, because the simulation then looks for that text. */
  question?: string;
}

/**
 * Used by both kinds of panels. The other device changes the first value from 134 to 150 while the
 * patient enters 90 as the second. Both must be stored, so a form that sends back its old first
 * value would fail.
 */
const panelChanges: Omit<Case<StoredPanelViewModel>, 'form' | 'open' | 'record'> = {
  text: [({ items }) => [items[1], 'itemValue'], ({ values }) => [values[1], 'value']],
  there: panel('150', ''),
  enter: (form) => (form.items[1]!.itemValue = '90'),
  save: lab,
  both: { values: [{ value: '150' }, { value: '90' }] },
  typed: [panel('134', '88'), 'MCV: 88'],
};

/**
 * Checks each row against the type of its own form and then drops that type, because forms of
 * different types must fit into one list.
 */
const row = <Form>(one: Case<Form>) => one as Case<unknown>;

/** All forms that change a stored record. */
export const forms = [
  row<AddVitalViewModel>({
    form: AddVitalViewModel,
    record: { _id: 'p', weight: 154.32, weightUnit: 1 },
    // Replaces the fake profile service with a real one that works on the same fake services. It
    // gets the record before the form is created, so the form starts with the stored weight.
    open(record, { services }) {
      services.profileService = new ProfileService(services);
      services.profileService.hold(record);
      return new AddVitalViewModel(services, vitals.weight, true);
    },
    text: [
      ({ entries, unit }) => [
        new WeightAsText(
          () => Math.round(unit ? Number(entries[0]) : unitConverter.lbToKg(Number(entries[0]))),
          (weight) => (entries[0] = String(unit ? weight : unitConverter.kgToLb(weight))),
        ),
        'text',
      ],
      (record) => [
        new WeightAsText(
          () => Math.round(unitConverter.lbToKg(record.weight)),
          (weight) => store(record, { weight: unitConverter.kgToLb(weight) }),
        ),
        'text',
      ],
    ],
    there: { weightUnit: 0 },
    // The form shows kilograms, while the record has pounds: 69 kg are stored as 152.12. The unit
    // that the other device has changed must stay as it is there.
    enter: (form) => (form.entries = ['69']),
    save: (form) => form.onVitalAddedTapped(),
    both: { weight: 152.12, weightUnit: 0 },
    question: 'less than a minute',
  }),
  row<ConditionNoteViewModel>({
    form: ConditionNoteViewModel,
    record: { text: 'Dizzy' },
    // This form knows only the text of the note. `read` picks it from the record and `save` sends
    // nothing else, so the `type` from the other device isn't overwritten.
    open: ({ text }, { read, services, write }) =>
      new ConditionNoteViewModel(services, {
        text,
        read: async () => ((await read()) as Stored).text,
        save: (changed) => write({ text: changed }),
      }),
    text: [(form) => [form, 'text'], (record) => [record, 'text']],
    there: { type: 1 },
    enter: (form) => (form.text = 'Dizzy since Monday'),
    save: (form) => form.onSaveNote(),
    both: { text: 'Dizzy since Monday', type: 1 },
    typed: [{ text: 'Dr. Weber: stop ramipril.' }, 'Dr. Weber: stop ramipril.'],
  }),
  row<TreatmentDetailsViewModel>({
    form: TreatmentDetailsViewModel,
    record: { ...tablets, scheduledTimes: [date] },
    // Choosing a name and a repetition would lead to other screens, so both callbacks do nothing
    // here.
    open: (record, { read, services, write }) =>
      new TreatmentDetailsViewModel(services, record, [], { read, change: write, selectName() {}, setRepeat() {} }),
    text: [(form) => [form, 'name'], (record) => [record, 'name']],
    there: { name: 'Strong tablets', type: 2 },
    // Changes only the time. The name is in the form too, but the patient hasn't touched it, so
    // the other device's "Strong tablets" must win.
    enter: (form) => (form.scheduledTimes[0]!.date = new Date('2026-03-06T09:00Z')),
    save: (form) => form.onDone(),
    both: { name: 'Strong tablets', type: 2, scheduledTimes: ['2026-03-06T09:00:00.000Z'] },
    typed: [{ scheduledTimes: ['2026-03-07T09:00:00.000Z'] }, '7 Mar 2026 09:00'],
  }),
  ...(
    [
      [({ recurrenceTimes: [first] }) => (first!.date = new Date('2026-03-05T07:00:00.000Z')), 'T07:00'],
      [(form) => form.setStartDate(new Date('2030-05-01')), '2030-05-01T09:00'],
    ] as [(form: TreatmentDetailsViewModel) => unknown, string][]
  ).map(([enter, time]) =>
    row<TreatmentDetailsViewModel>({
      form: TreatmentDetailsViewModel,
      record: { ...tablets, isActive: true, recurrence: daily, scheduledTimes: [date] },
      // The two rows made here differ only in what is entered. The first moves the daily time to
      // 07:00. The second moves the start to another day and expects the time of 09:00 to stay.
      // That is why `both` compares just a part of the stored time.
      open: (record, { read, services, write }) =>
        new TreatmentDetailsViewModel(services, record, [], { read, change: write, selectName() {}, setRepeat() {} }),
      text: [
        ({ recurrenceTimes: [first] }) => [new HourAsText(first!.date, (time) => (first!.date = time)), 'text'],
        (record) => [
          new HourAsText(new Date(record.scheduledTimes[0]), (time) => (record.scheduledTimes = [time.toISOString()])),
          'text',
        ],
      ],
      there: { type: 2 },
      enter,
      save: (form) => form.onDone(),
      both: { type: 2, scheduledTimes: [expect.stringContaining(time)] },
      typed: [{ scheduledTimes: ['2026-03-05T15:00:00.000Z'] }, 'Every day at 15:00\nEnd by: 1 Jun 2030'],
    }),
  ),
  row<ImageDetailsViewModel>({
    form: ImageDetailsViewModel,
    record: { _id: 'a', description: 'Rash', date, type: '1' },
    open: (record, { services }) => new ImageDetailsViewModel(services, record as never, () => {}),
    text: [(form) => [form, 'description'], (record) => [record, 'description']],
    there: { type: '2' },
    // The patient changes the description alone, so the date must stay and the type must be the
    // one from the other device.
    enter: (form) => (form.description = 'Rash, forearm'),
    save: (form) => form.onDone(),
    both: { description: 'Rash, forearm', date, type: '2' },
    typed: [{ description: 'Allergy to amoxicillin' }, 'Allergy to amoxicillin'],
  }),
  row<PdfBoxesForm & { save?(): Promise<unknown> }>({
    form: PdfBoxesForm,
    record: { _id: 'a', ...boxes('', '') },
    open(record, { services }) {
      // The form gets boxes of its own, so that typing doesn't change the `record` it was opened
      // with.
      const { elementsEdit } = plainCopy(record.docPdfData);
      const form = new PdfBoxesForm(services, record as never, () => elementsEdit);
      // Shows a failed save as a message instead of rejecting. `showMessage` is looked up at each
      // save, so a function that a caller has put there later is used as well.
      const save = () => saveOwnChanges(form, services).catch(services.dialogs.showMessage);
      return Object.assign(form, { save });
    },
    text: [(form) => [form.entered['0 10 0'], 'text'], ({ docPdfData }) => [docPdfData.elementsEdit[0][0], 'text']],
    there: boxes('', 'Penicillin'),
    // Fills in the first box while the other device fills in the second. The save must keep both,
    // although they are in the same list.
    enter: (form) => Object.assign(form.entered['0 10 0']!, { text: 'Martha' }),
    save: async (form) => form.save!(),
    both: boxes('Martha', 'Penicillin'),
    typed: [boxes('Marta', ''), 'Marta'],
  }),
  row<LabTestViewModel>({
    form: LabTestViewModel,
    record: { value: '24', date: new Date(date) },
    open: ({ value }, { read, services, write }) =>
      new LabTestViewModel(services, { name: 'Ferritin', itemValue: value, units: '', curated: '' } as never, {
        date: new Date(date),
        read,
        // `write` answers with a record, which counts as true. A failed request isn't turned into
        // false but rejects.
        save: async (entry) => Boolean(await write(entry)),
      }),
    text: [(form) => [form, 'itemValue'], (record) => [record, 'value']],
    there: { date: new Date('2026-04-01') },
    enter: (form) => (form.itemValue = '31'),
    save: lab,
    both: { value: '31', date: new Date('2026-04-01') },
    typed: [{ value: '42' }, '42'],
  }),
  row<CataloguePanelViewModel>({
    form: CataloguePanelViewModel,
    record: { _id: 'r', id: 1, name: 'Blood count', dateCreated: date, ...panel('134', '') },
    // Unlike the custom panel below, this form has to load the catalogue first. It gets the two
    // entries from `device`, whose ids match the stored values.
    async open(record, { labs, services }) {
      const form = new CataloguePanelViewModel(services, labs, record as never);
      await form.load();
      return form;
    },
    ...panelChanges,
  }),
  row<CustomPanelViewModel>({
    form: CustomPanelViewModel,
    record: { _id: 'r', id: 0, name: 'Hospital', dateCreated: date, ...panel('134', '') },
    open: (record, { labs, services }) => new CustomPanelViewModel(services, labs, record as never),
    ...panelChanges,
  }),
  row<ProfileEditViewModel>({
    form: ProfileEditViewModel,
    record: { ...martha, ...measures, sex: 2, ...blood, allergies: ['Latex'] },
    open: (record, { services }) => new ProfileEditViewModel(services, record),
    text: [(form) => [form, 'lastName'], (record) => [record, 'lastName']],
    there: { sex: 1, allergies: ['Latex', 'Nuts'] },
    // Both devices add to the same list: Latex is stored, the other device adds Nuts, and the
    // patient adds Pollen. All three must be kept, with the other device's entry last.
    enter(form) {
      form.lastName = 'Berg';
      form.addAllergy('Pollen');
    },
    save: (form) => form.onDone(),
    both: { firstName: 'Martha', lastName: 'Berg', sex: 1, allergies: ['Latex', 'Pollen', 'Nuts'] },
    typed: [{ lastName: 'Holm' }, 'Holm'],
  }),
  row<ProfileEditViewModel>({
    form: ProfileEditViewModel,
    record: { ...martha, ...measures, sex: 2, ...blood, allergies: [], coreSharedProfile: { insurances: [rila('7')] } },
    open(record, { services }) {
      const form = new ProfileEditViewModel(services, record);
      // Makes the insurances visible before anything is typed, because this row enters its text in
      // the first of them.
      form.shared.multipleInsurancesVisible = true;
      return form;
    },
    text: [
      ({ shared }) => [shared.insurances[0], 'code'],
      (record) => [record.coreSharedProfile.insurances[0], 'code'],
    ],
    there: { coreSharedProfile: { insurances: [rila('7')], region: { id: '2', name: 'Varna' } } },
    // The insurance and the region are both inside `coreSharedProfile`. The new code 17 must not
    // remove the region that the other device has added, so replacing the whole object would be
    // wrong.
    enter: ({ shared }) => (shared.insurances[0]!.code = '17'),
    save: (form) => form.onDone(),
    both: { coreSharedProfile: { insurances: [rila('17')], region: { id: '2', name: 'Varna' } } },
    typed: [{ coreSharedProfile: { insurances: [rila('-17')] } }, 'RILA -17'],
  }),
  row<FamilyMemberEditViewModel>({
    form: FamilyMemberEditViewModel,
    record: { ...martha, ...measures, birthDate: null, sex: 2, relationship: 1, personalEmail: '' },
    // The form must have loaded before it is returned, so that later changes by the other device
    // count as made while it was open.
    async open(record, { services }) {
      const form = new FamilyMemberEditViewModel(services, record as never);
      await form.load();
      return form;
    },
    text: [(form) => [form, 'lastName'], (record) => [record, 'lastName']],
    there: { relationship: 5, patientPhone: { code: '44', phoneNumber: '2' } },
    enter: (form) => (form.lastName = 'Berg'),
    save: (form) => form.onDone(),
    both: { lastName: 'Berg', relationship: 5, patientPhone: { code: '44', phoneNumber: '2' } },
    typed: [{ lastName: 'Holm' }, 'Holm'],
  }),
  row<NotificationSettingsViewModel>({
    form: NotificationSettingsViewModel,
    record: { _id: 'p', ...mails, ...linked, ordavioNotifications: flags },
    // Ignores the record that it is given, because this form gets its values from the services
    // when it loads.
    async open(_record, { services }) {
      const form = new NotificationSettingsViewModel(services);
      await form.load();
      return form;
    },
    text: [(form) => [form, 'notificationEmail'], (record) => [record, 'notificationEmail']],
    there: { ordavioNotifications: { ...flags, sms_remind: true } },
    // Turns on one flag while the other device turns on another, and both must be on in the end.
    // The address is typed with a capital letter and expected in small letters. The texts of the
    // simulation have no capitals, so they can be compared directly.
    enter(form) {
      form.flags.email_remind = true;
      form.notificationEmail = 'Martha@example.com';
    },
    save: (form) => form.onDone(),
    both: {
      notificationEmail: 'martha@example.com',
      ordavioNotifications: { ...flags, email_remind: true, sms_remind: true },
    },
    typed: [{ notificationEmail: 'boris@example.com' }, 'boris@example.com'],
  }),
  row<ConfirmAppointmentViewModel>({
    form: ConfirmAppointmentViewModel,
    record: { firstName: 'Martha', personalEmail: 'martha@example.com', patientPhone: martha.patientPhone },
    // The record has no last name, so this field starts empty. `fillForm` has to finish before the
    // patient types, or it could still be filling in fields.
    async open(_record, { services }) {
      const info = { appointment: { video: true }, appointmentDate: '', doctor: {} };
      const form = new ConfirmAppointmentViewModel(services, info as never, {} as never);
      await form.fillForm();
      return Object.assign(form, { payLink: '' });
    },
    text: [(form) => [form, 'lastName'], (record) => [record, 'lastName']],
    there: { firstName: 'Marta' },
    // Enters the last name for the first time. The first name that the other device has changed to
    // "Marta" must not be replaced by the one that the form was filled with.
    enter: (form) => (form.lastName = 'Jensen'),
    save: (form) => form.onConfirm(),
    both: { firstName: 'Marta', lastName: 'Jensen' },
    typed: [{ lastName: 'Holm' }, 'Holm'],
  }),
];
