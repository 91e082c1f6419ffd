/*
 * Tests the diagnosis, prescription and pharmacy screens, mostly by driving the real controller
 * and view models on top of fake services. `start` builds those services from the variables that
 * `beforeEach` renews, and each test then opens a screen through the controller, takes its model
 * with `current` and acts on it as the patient would. Requests, dialogs and navigation end in
 * `post` and in one shared `log`, so the order of effects across services can be checked. Sending
 * isn't awaited by the tests, so they poll the log until the expected entries are there.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { Share } from '../../doctors';
import { texts } from '../../localization';
import { fakeServices } from '../../shell/fake-services';
import { WhiteLabelEventEmitter } from '../../shell/hooks/white-label-events';
import { RequestError } from '../../shell/requests/request-error';
import { FakeStorage } from '../../shell/storage/fake-storage';
import { StorageService } from '../../shell/storage/storage-service';
import type { Conclusion, PrescribedMedicine, Prescription } from '../model/conclusion';
import { conclusionOf } from '../rules/conclusion';
import { PrescriptionPatientDetailsStore } from './details/prescription-patient-details-store';
import { DiagnosisPreviewViewModel } from './diagnosis-preview-view-model';
import { medicineLines } from './medicine-lines';
import type { SendToPharmacyViewModel } from './pharmacy/send-to-pharmacy-view-model';
import type { GetPrescriptionViewModel } from './prescription/get-prescription-view-model';
import { PrescriptionViewModel } from './prescription/prescription-view-model';
import { ThreadDiagnosisController } from './thread-diagnosis-controller';
import { DiagnosisViews, PharmacyViews } from './views';

const prescription: Prescription = {
  prescriptionNo: '7',
  date: '2024-05-02T10:00:00Z',
  patientGender: 'female',
  medicines: [{ name: 'Amoxicillin', ingredients: 'amoxicillin' }],
};

let page: { storage: FakeStorage };
/**
 * `start` hands this object to the services once, so a test that switches users changes `id` in
 * place.
 */
let user: { id: string };
/**
 * Read again at each call of the fake profile service, so a test can assign it after `start`. Null
 * means that the main profile is active.
 */
let member: string | null;

beforeEach(() => {
  page = { storage: new FakeStorage() };
  user = { id: 'ana' };
  member = null;
  // Each key reads as missing here. What the tests store goes to the `FakeStorage` of `page`.
  vi.stubGlobal('localStorage', { getItem: () => null });
});

/** Creates the services for a test. They record the screens that are opened (the newest first) and the requests that
 *  are sent. */
function start() {
  const shown: [symbol, unknown][] = [];
  const log: string[] = [];
  const post = vi.fn(async (_path: string, _body: object) => ({
    message: { _id: 'm2' },
    thread: { _id: 'pharmacy' } as Share,
  }));
  // These two lists play the server's state. They start empty, and a test pushes records into them
  // to pretend that an order has already arrived.
  const shares: object[] = [];
  const messages: object[] = [];
  const messageController = {
    messageService: { addDbMessage: () => log.push('message'), addDbThread: () => log.push('thread') },
    openThreadView: (shareId: string) => log.push(`open ${shareId}`),
  };
  const services = fakeServices({
    activeProfileService: { isMainProfileActive: () => !member, getId: () => member },
    dialogs: { showMessage: async (text) => void log.push(String(text)) },
    loadingTool: { guardSlowSave: (work) => work },
    messageController: messageController as never,
    navigation: {
      navigate: (address) => void log.push(address),
      goBackToFirstAndWait: async () => void log.push('first view'),
    },
    page,
    requests: { postJSON: post as never },
    server: { share: { getAll: async () => shares }, message: { getWhere: async () => messages } } as never,
    shareService: { getKnownShares: async () => [...shares] as never },
    user,
    viewService: {
      navigateToView: ((view: { viewId: symbol }, model: unknown) => shown.unshift([view.viewId, model])) as never,
      getCurrentViewId: () => shown[0]?.[0],
      // `push` returns the new length, so the comparison is always true and leaving always
      // succeeds. The entry is 'back' only if the screen that asks to leave is the one opened
      // last.
      leave: (screen) => log.push(screen === shown[0]?.[1] ? 'back' : 'elsewhere') > 0,
    },
  });
  // Added afterwards because the storage service itself takes the finished services object.
  services.storageService = new StorageService(services);
  // Fails the test if another screen is on top. The type parameter is only a cast, so the caller
  // must name the model that belongs to the view.
  const current = <Model>(view: { viewId: string | number | symbol }): Model => {
    expect(shown[0]?.[0]).toBe(view.viewId);
    return shown[0]![1] as Model;
  };
  const options = { messageId: 'm1', allowSendToPharmacy: true };
  const controller = new ThreadDiagnosisController(services, options);
  return { controller, current, log, messages, post, services, shares };
}

test('a prescription goes to an address once, and the screen closes after the confirmation', async () => {
  const { controller, current, log, post } = start();
  controller.showPrescription(prescription);
  current<PrescriptionViewModel>(DiagnosisViews.prescription).onSendToMail();
  const form = current<GetPrescriptionViewModel>(DiagnosisViews.getPrescriptionView);
  form.send();
  // An empty id number stops the form before any request is made.
  expect([form.problemWith('patientDetails.idNumber') !== '', post.mock.calls.length]).toEqual([true, 0]);
  form.patientDetails.idNumber = '123';
  form.emailAddress = 'ana@example';
  form.send();
  expect(form.problemWith('emailAddress')).toBe('The entered email is invalid');
  // The spaces around the address must be gone in both the request and the confirmation.
  form.emailAddress = ' ana@example.com ';
  // Only the next request fails; later ones get the normal answer of `post`.
  post.mockRejectedValueOnce(new RequestError('offline', 0));
  form.send();
  await expect.poll(() => log).toEqual(['offline']);
  // The second call comes while the first is still running and must not send again. Of the 2
  // requests counted below, one is the failed attempt and one is the successful retry.
  form.send();
  form.send();
  await expect.poll(() => log).toEqual(['offline', 'Prescription sent to ana@example.com', 'back']);
  expect(post.mock.calls.length).toBe(2);
  expect(post).toHaveBeenLastCalledWith('emailPrescription', {
    prescriptionNo: '7',
    email: 'ana@example.com',
    language: 'en',
    userTimezoneOffset: new Date().getTimezoneOffset(),
    patientDetails: expect.objectContaining({ idType: 'id_personal', idNumber: '123' }),
  });
});

test('the pharmacy gets the prescription with the details, and its conversation opens', async () => {
  const { controller, current, log, post } = start();
  controller.sendPrescriptionToPharmacy(prescription);
  // The help screen comes first, and the form exists only after `goOn`.
  current<{ goOn(): void }>(PharmacyViews.pharmacyHelpView).goOn();
  const form = current<SendToPharmacyViewModel>(PharmacyViews.sendToPharmacyView);
  expect(form.patientDetails).toMatchObject({ idType: 'id_personal', idNumber: '', city: '' });
  form.patientDetails.idNumber = '123';
  form.send();
  // The new message and conversation must be added before the app goes back to the first view and
  // opens the conversation.
  await expect.poll(() => log).toEqual(['message', 'thread', 'first view', 'open pharmacy']);
  const patientDetails = expect.objectContaining({ idNumber: '123' });
  expect(post.mock.calls[0]).toEqual([
    'prescriptionToPharmacy',
    { prescription: { ...prescription, patientDetails }, messageId: 'm1', language: 'en' },
    { addPrivateKey: true },
  ]);
});

test('a prescription that has arrived isn’t ordered again with a corrected city, and the patient reads of it', async () => {
  const { controller, current, log, messages, post, shares } = start();
  controller.sendPrescriptionToPharmacy(prescription);
  current<{ goOn(): void }>(PharmacyViews.pharmacyHelpView).goOn();
  const form = current<SendToPharmacyViewModel>(PharmacyViews.sendToPharmacyView);
  post.mockRejectedValueOnce(new RequestError('offline', 0));
  form.patientDetails.city = 'Sofai';
  form.send();
  await expect.poll(() => log).toEqual(['offline']);
  // From here on the server holds the order, although the patient saw the first attempt fail.
  shares.push({ _id: 'pharmacy', isCustomRequest: true });
  // The stored message repeats the body of the failed request, with the city 'Sofai'. The retry
  // carries 'Sofia', so a comparison that included the patient details would miss the match and
  // order twice.
  messages.push({ customMessageData: (post.mock.lastCall as unknown[])[1] });
  form.patientDetails.city = 'Sofia';
  form.send();
  // There is no 'message' entry, because nothing new was sent. The patient is told of the earlier
  // order, and its conversation opens as usual.
  await expect.poll(() => log).toEqual(['offline', 'thread', texts.orderedBefore, 'first view', 'open pharmacy']);
  expect(post).toHaveBeenCalledOnce();
});

// Each row holds the age of the order in hours and the number of requests expected. A fresh order
// blocks a second one, while after 2 hours the same prescription may be ordered again.
test.each([
  [0, 0],
  [2, 1],
])('what another window has ordered %i hours ago is ordered %i times', async (hours, times) => {
  const { controller, current, log, messages, post, shares } = start();
  // The age is set on the conversation, not on the message: 2 hours are 2 * 60 * 60,000 =
  // 7,200,000 ms before now.
  const dateCreated = new Date(Date.now() - hours * 60 * 60_000).toISOString();
  shares.push({ _id: 'pharmacy', isCustomRequest: true, dateCreated });
  // No send has failed in this window, so the earlier order can be noticed only from what the
  // server returns.
  messages.push({ customMessageData: { messageTemplateId: 'prescription-msg-card', prescription } });
  controller.sendPrescriptionToPharmacy(prescription);
  current<{ goOn(): void }>(PharmacyViews.pharmacyHelpView).goOn();
  current<SendToPharmacyViewModel>(PharmacyViews.sendToPharmacyView).send();
  // Checks just the last entry, because the conversation opens in both cases while the entries
  // before it may differ.
  await expect.poll(() => log.at(-1)).toBe('open pharmacy');
  expect(post).toHaveBeenCalledTimes(times);
});

test('who was identified is remembered for the same person only', () => {
  const { services } = start();
  // Creates a new store for each reading, because a store settles on the family member in its
  // constructor. An existing one would go on using the old member's record.
  const read = () => new PrescriptionPatientDetailsStore(services).GetPatientDetails().idNumber;
  const store = new PrescriptionPatientDetailsStore(services);
  store.Store({ ...store.GetPatientDetails(), idNumber: '123' });
  member = 'child';
  const ofChild = read();
  member = null;
  expect([read(), ofChild]).toEqual(['123', '']);
  user.id = 'boris';
  expect(read()).toBe('');
  // Text that can't be parsed must give an empty form, not an error.
  page.storage.setItem('prescriptionPatientDetails', '{broken');
  expect(read()).toBe('');
});

test('a script of an edition may change what a prescription shows', () => {
  const { events } = WhiteLabelEventEmitter.Get();
  // The handler runs while the view model is being constructed, so the changed value is already
  // there when the next statement reads it.
  const end = events.bind('prescriptionView.render', ({ viewModel }: { viewModel?: PrescriptionViewModel }) => {
    viewModel!.hideSendButtons = true;
  });
  const { hideSendButtons, patientGenderText } = new PrescriptionViewModel(prescription, true);
  // Unbound before the assertion, so that a failure there doesn't leave the handler active for
  // later tests.
  end();
  expect([hideSendButtons, patientGenderText]).toEqual([true, 'Female']);
});

const electronic = { name: 'Metformin', photonTreatmentId: 'x' };

// A comma inside a number doesn't separate ingredients: '0,07 mg' stays whole, while 'mg,Lactose'
// is split even without a space. Zero fills must appear as '0' and not be dropped as an empty
// value.
test.each<[string, PrescribedMedicine, object]>([
  ['two ingredients', { name: 'A', ingredients: 'one, two' }, { ingredients: ['one', 'two'], fields: [] }],
  [
    'strengths that are written with a comma',
    { name: 'A', ingredients: 'Digitoxin 0,07 mg, Hydrochlorothiazid 12,5 mg,Lactose' },
    { ingredients: ['Digitoxin 0,07 mg', 'Hydrochlorothiazid 12,5 mg', 'Lactose'] },
  ],
  ['no ingredients', { name: 'A' }, { hasIngredients: false }],
  [
    'an electronic one without instructions',
    { ...electronic, dosage: 'One a day' },
    { dosage: 'One a day', dosageLabel: undefined, fields: [{ label: 'Dispense as written', text: 'No' }] },
  ],
  [
    'an electronic one for one time',
    { ...electronic, instructions: 'Daily', fillsAllowed: 0, dispenseQuantityField: true, dispenseQuantity: 30 },
    {
      dosage: 'Daily',
      fields: [
        { label: 'Dispense quantity', text: '30' },
        { label: 'Fills allowed', text: '0' },
        { label: 'Dispense as written', text: 'No' },
      ],
    },
  ],
])('a medicine with %s', (_case, medicine, expected) => {
  // Properties that a case doesn't name are ignored, but a listed array must match in full, so an
  // extra field fails the test.
  expect(medicineLines(medicine)).toMatchObject(expected);
});

// The last two values are `isTreatmentNeeded` and `collapsed`. In the last row the description has
// 5 * 100 = 500 characters, above the limit of 240, so it starts collapsed.
test.each<[string, Conclusion, boolean, boolean]>([
  ['nothing to do', { name: 'Cold', description: 'Harmless' }, false, false],
  ['advice only', { name: 'Cold', treatment: { medicines: [], description: 'Rest' } }, true, false],
  ['a prescription only', { name: 'Cold', prescription }, true, false],
  ['much to read', { name: 'Cold', description: 'word '.repeat(100), treatment: prescription }, true, true],
])('a diagnosis with %s', (_case, diagnosis, isTreatmentNeeded, collapsed) => {
  expect(new DiagnosisPreviewViewModel(diagnosis)).toMatchObject({ isTreatmentNeeded, collapsed });
});

test('a conclusion that can’t be read is none', () => {
  expect(conclusionOf({ conclusion: '{"name":"Cold"}' })).toEqual({ name: 'Cold' });
  // '1' is valid JSON but not a record, so it counts as unreadable too.
  expect([conclusionOf({ conclusion: '{broken' }), conclusionOf({ conclusion: '1' }), conclusionOf({})]).toEqual([
    undefined,
    undefined,
    undefined,
  ]);
});
