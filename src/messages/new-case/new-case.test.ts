// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import type { Share } from '../../doctors';
import type { ImageRecord } from '../../documents';
import { nomenclature, texts } from '../../localization';
import type { PatientProfile } from '../../profile';
import { fakeServices } from '../../shell/fake-services';
import type { ViewEntry } from '../../shell/navigation/view-service';
import { MessageDraftStore } from '../conversation/message-draft-store';
import { caseDataOf } from '../new-message/case-data';
import type { PatientNewMessageViewModel } from '../new-message/message/new-message-view-model';
import type { NewMessageContext } from '../new-message/new-message-context';
import { NewCaseWizard } from './new-case-wizard';
import type { SelectPhotoViewModel } from './photos/select-photo-view-model';
import type { UsePhotoViewModel } from './photos/use-photo-view-model';
import type { AdditionalQuestionViewModel } from './questions/additional-question-view-model';
import type { SelectSpecialtyViewModel } from './specialty/select-specialty-view-model';

/**
 * Read from the clock, so that the limits in the test for the year of birth move along with the
 * calendar.
 */
const THIS_YEAR = new Date().getFullYear();

/**
 * Element ids of the views in the order in which they were shown. The fake payment step adds
 * `price`, so one comparison checks both the order of the steps and which ones were left out.
 */
let path: string[];
/**
 * View model that was shown last. The tests cast it to the step they expect, so it must be read
 * again after each step.
 */
let shown: unknown;
let profile: Partial<PatientProfile>;
let system: 'android' | 'ios' | undefined;
/**
 * Result of the wizard's `done` event. It stays undefined as long as the wizard hasn't ended.
 */
let done: NewMessageContext | undefined;
/** Simulates a choice on the screen for sharing data. */
let changeShare: (updateData: Partial<Share>) => void;
/**
 * `upload` stands in for both upload functions of the image service, so results queued with
 * `mockReturnValueOnce` are used up in the order of the calls, whichever function is called.
 */
const [save, upload, deleteImage, showMessage] = [vi.fn(), vi.fn(), vi.fn(), vi.fn()];
const show = (view: ViewEntry, viewModel: unknown) => {
  path.push(view.elementId);
  shown = viewModel;
};

/** Id of the person who is active in the application. */
let person: string;
/** Stored drafts. The keys of this object are the last parts of the storage keys. */
let drafts: Record<string, string>;

/**
 * Created once for the whole file. Its functions read `person`, `drafts`, `profile` and `system`
 * when they are called, so a test can change these variables even while a wizard is running.
 */
const services = fakeServices({
  activeProfileService: { getId: () => person, isMainProfileActive: () => person === 'martha' },
  casePayments: {
    // Payment step that does nothing but leave its mark in `path`. Its `bind` drops the listeners,
    // so a wizard that gets here can't finish.
    createStep: () => {
      path.push('price');
      return { bind() {}, load() {} } as never;
    },
  },
  dialogs: { showMessage, checkForOffline: () => false, showConfirmWithOptions: async () => true },
  doctorsBindingService: {
    // Keeps the callback instead of opening a screen. A test then calls `changeShare` at the
    // moment when the patient would choose.
    showShareData: (_share, onChange) => {
      changeShare = (updateData) => onChange!({ updateData });
    },
  },
  imageFileUpload: {
    selectUploadImages: async () => {},
    fileUploadElement: { files: [new File(['x'], 'arm.jpg')] } as unknown as HTMLInputElement,
  },
  imageService: { deleteImage, saveNewImages: upload, uploadAndSaveImages: upload },
  loadingTool: { guardSlowRead() {}, guardSlowSave: (work) => work, showLoading() {}, hideLoading() {} },
  navigation: { goBack() {} },
  nativeShell: {
    // A getter, because `system` is set by a test long after this object was created.
    get device() {
      return { system } as never;
    },
  },
  priceService: { getDefaultCurrency: () => 'EUR', getRegularPrice: () => '21' },
  profileService: { parentProfile: async () => profile as PatientProfile, updateProfileEntity: save },
  reports: { getTrackDetails: () => '', trackEvent() {} },
  storageService: {
    own: ((_key: object, part: string) => ({
      read: () => drafts[part],
      write: (text: string) => {
        drafts[part] = text;
      },
      remove: () => delete drafts[part],
    })) as never,
  },
  user: { id: 'martha' },
  viewService: {
    getCurrentViewModel: () => shown as object,
    navigateToView: show as never,
    rememberView: () => () => true,
  },
});
// Assigned afterwards, because the store itself needs the finished `services`.
services.newMessageDraft = new MessageDraftStore(services);

beforeEach(() => {
  [path, profile, system, done] = [[], { asked: false }, undefined, undefined];
  [person, drafts] = ['martha', {}];
  vi.clearAllMocks();
  save.mockResolvedValue({});
  texts._language = 'en';
  // Only the second entry has a key that the wizard counts as skin: `begin(4)` leads to the
  // photos, `begin(3)` goes from the questions to the message.
  nomenclature.specialty = [
    { value: 3, key: 'cardiology', text: 'Cardiology' },
    { value: 4, key: 'dermatology', text: 'Dermatology' },
  ];
});

/**
 * Waits for a timer. Promise callbacks that are already due run before it, so a step that depends
 * only on resolved promises has been shown by then.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));

/**
 * Starts a case with a single available specialty, so that none has to be chosen, and stops at the
 * step after it. The returned object is the one the wizard works on, so tests can read collected
 * data such as `additionalData` from it later. Fields in `context` replace the defaults.
 */
async function begin(specialty: number, context: NewMessageContext = {}) {
  const wizard = new NewCaseWizard(services);
  wizard.bind('done', ({ result }) => {
    done = result;
  });
  const otherRecipient = {
    isVemoraDoctor: true,
    shareId: null,
    doctorId: null,
    displayName: '',
    profilePic: '',
  } as const;
  const run = { otherRecipient, availableSpecialties: [specialty], ...context };
  wizard.start(run);
  // Works without waiting, because `start` shows the first view before it returns.
  (shown as SelectSpecialtyViewModel).onStartConsultation();
  await settled();
  return run as NewMessageContext;
}

/**
 * Gives the answers one after the other. Each must settle first, because only then does `shown`
 * hold the next question.
 */
async function answer(...values: unknown[]) {
  for (const value of values) {
    (shown as AdditionalQuestionViewModel).onSelect({ value });
    await settled();
  }
}

const [FOR, GENDER, YEAR] = ['askingfor', 'askgender', 'askbirthyear'].map((key) => `#additional-question-${key}`);
const known = { asked: true, sex: 2, birthYear: 1980 } as const;

// The columns after the name are the stored profile, the id of the child, the answers, the
// questions expected, the data of the case, and what is saved in the profile. With `known`, a case
// for the patient takes 2 and 1980 from the profile and asks one question. For somebody else these
// values don't apply, so gender and year are asked but not saved. With `childId` set to `sofie`,
// the question whom the case is for is left out too.
test.each<[string, Partial<PatientProfile>, string | undefined, unknown[], unknown[], object, object | undefined]>([
  [
    'a first case',
    { asked: false },
    undefined,
    [true, 2, 1980],
    [FOR, GENDER, YEAR],
    { askForMyself: true, sex: 2, birthYear: 1980 },
    { asked: true, sex: 2, birthYear: 1980 },
  ],
  ['a later one', known, undefined, [true], [FOR], { askForMyself: true, sex: 2, birthYear: 1980 }, undefined],
  [
    'somebody else',
    known,
    undefined,
    [false, 1, 2015],
    [FOR, GENDER, YEAR],
    { askForMyself: false, sex: 1, birthYear: 2015 },
    undefined,
  ],
  [
    'a child of the family',
    known,
    'sofie',
    [2, 2015],
    [GENDER, YEAR],
    { askForMyself: false, sex: 2, birthYear: 2015 },
    undefined,
  ],
])('%s: nothing is asked that is known already', async (_name, stored, childId, answers, questions, data, saved) => {
  profile = stored;
  const run = await begin(3, { childId });
  await answer(...answers);
  expect(path).toEqual(['#select-specialty', ...questions, '#new-message']);
  expect(run.additionalData).toEqual(data);
  // Compares the whole list of calls, so a second save would fail as well. The profile that was
  // loaded is passed along as the second argument.
  expect(save.mock.calls).toEqual(saved ? [[saved, stored]] : []);
});

// The last two columns tell whether the case is for the patient, and whether the gender is only to
// be confirmed. A stored `sex` of 0 counts as not known, and a stored 2 says nothing about
// somebody else.
test.each<[string, Partial<PatientProfile>, boolean, boolean]>([
  ['hers, from the profile', { asked: false, sex: 2 }, true, true],
  ['none: nobody has said it yet', { asked: false, sex: 0 }, true, false],
  ['somebody else’s', { asked: false, sex: 2 }, false, false],
])('a gender is to be confirmed where it is known: %s', async (_whose, stored, isForMyself, isToConfirm) => {
  profile = stored;
  await begin(3);
  await answer(isForMyself);
  expect((shown as AdditionalQuestionViewModel).isToConfirm).toBe(isToConfirm);
});

// The range reaches back exactly 120 years: in 2030, 1910 is accepted and 1909 isn't. A year in
// the future and an empty entry are refused.
test.each([
  [THIS_YEAR - 120, true],
  [THIS_YEAR - 121, false],
  [THIS_YEAR + 1, false],
  ['', false],
])('the year of birth %s is accepted: %s', async (year, isAccepted) => {
  await begin(3);
  await answer(false, 1);
  const question = shown as AdditionalQuestionViewModel;
  question.entry = `${year}`;
  question.onEntered();
  await settled();
  // A refused year leaves the patient on the same question, with a problem at the field.
  expect(path.at(-1)).toBe(isAccepted ? '#new-message' : YEAR);
  expect(Boolean(question.problemWith('entry'))).toBe(!isAccepted);
});

const period = { dataVisibilityType: 2, startDate: '2026-12-01', endDate: '2026-12-10' } as const;
const nothing = { dataVisibilityType: 3, profileVisible: false } as const;

// `people` holds the answers given after going back to the first question. `period` doesn't
// mention `profileVisible`, which then stays true. In the last row nothing was restricted, yet a
// case for somebody else shares nothing of the patient's data.
test.each<[string, Partial<Share>, boolean[], object]>([
  ['a period', period, [], { ...period, profileVisible: true }],
  ['a period, and back', period, [true], { ...period, profileVisible: true }],
  ['nothing, and back', nothing, [true], nothing],
  ['nothing, and for somebody else meanwhile', nothing, [false, true], nothing],
  ['everything, then for somebody else', {}, [false], nothing],
])('a case shares what was chosen: %s', async (_case, choice, people, expected) => {
  profile = known;
  const run = await begin(3);
  // Kept for later, because the fake `goBack` doesn't change `shown`. After going back, the test
  // answers this same question again.
  const question = shown as AdditionalQuestionViewModel;
  await answer(true);
  (shown as PatientNewMessageViewModel).onEditShareInfo();
  changeShare(choice);
  for (const isMyself of people) {
    (shown as PatientNewMessageViewModel).onNavigateBack();
    question.onSelect({ value: isMyself });
    await settled();
    // Somebody else's gender and year of birth aren't known, so two more answers are needed to
    // reach the message again.
    if (!isMyself) await answer(1, 2015);
  }
  expect(path.at(-1)).toBe('#new-message');
  expect(caseDataOf(run)).toMatchObject(expected);
});

test('a text that waits belongs to the person whom it is about, and so does its screen', async () => {
  profile = known;
  // The first two cases have the same active person and differ only in whom they are about, so the
  // id of the person alone can't tell their drafts apart.
  const cases: [string, boolean, string][] = [
    ['martha', true, 'I drink too much'],
    ['martha', false, 'My neighbour fell'],
    ['sofie', false, 'She coughs'],
  ];
  const open = async ([who, isForMyself]: (typeof cases)[0]) => {
    person = who;
    await begin(3, { childId: who });
    if (who === 'martha') await answer(isForMyself);
    if (!isForMyself) await answer(2, 2015);
    return shown as PatientNewMessageViewModel;
  };
  // Each message must start empty, although the cases before it have already left their drafts.
  for (const one of cases) {
    const message = await open(one);
    expect([message.messageText, message.hasDraft]).toEqual(['', false]);
    message.messageText = one[2];
    expect(message.hasDraft).toBe(true);
    message.onViewShown();
    message.onNavigateBack();
  }
  for (const one of cases) {
    const message = await open(one);
    // Switches the person while the message is open. The screen must keep the text and the id with
    // which it was opened.
    person = 'ingrid';
    expect([message.messageText, message.personId]).toEqual([one[2], one[0]]);
  }
});

const takePhoto = async () => {
  await (shown as SelectPhotoViewModel).takePhoto();
  await settled();
};

test('two photos of the skin are stored while the patient writes, who sees when one is missing before going on', async () => {
  profile = known;
  const photo = { _id: 'arm' } as ImageRecord;
  let end = () => {};
  // Both uploads hang on this promise, so neither ends before the test calls `end`. The first then
  // gives a photo, and the second fails.
  const uploads = new Promise<void>((resolve) => {
    end = resolve;
  });
  upload.mockReturnValueOnce(uploads.then(() => [photo]));
  upload.mockReturnValueOnce(uploads.then(() => Promise.reject(new Error('too large'))));
  const run = await begin(4);
  await answer(true);
  await takePhoto();
  await takePhoto();
  expect(path.slice(2)).toEqual(['#select-close-image', '#select-overview-image', '#new-message']);
  const message = shown as PatientNewMessageViewModel;
  // This returns while the uploads are still running, so a missing text is reported without
  // waiting for them.
  await message.onNewMessageSend();
  expect(message.problem).toBe(texts.emptyMessage);
  message.messageText = ' A red spot ';
  // Not awaited here, because sending now waits for the uploads, and these end only with the call
  // of `end` below.
  const sending = message.onNewMessageSend();
  expect(path.at(-1)).toBe('#new-message');
  end();
  await sending;
  // One photo failed, so the first attempt stays on the message and shows the patient what is
  // left. Only the second attempt goes on to the payment.
  expect([path.at(-1), message.attachedImages]).toEqual(['#new-message', [photo]]);
  await message.onNewMessageSend();
  expect(path.at(-1)).toBe('price');
  expect(run).toMatchObject({ messageText: 'A red spot', images: [photo], hasNewMessage: true });
  expect(done).toBeUndefined();
});

test('a discarded case takes along what was stored for it, and leaves other documents and what a doctor may have', async () => {
  profile = known;
  // Only `seen` may already be with a doctor, so it must survive when the case is discarded.
  vi.spyOn(services.recordSender, 'mayHold').mockImplementation(async (id) => id === 'seen');
  for (const _id of ['near', 'far', 'letter', 'seen']) upload.mockResolvedValueOnce([{ _id }]);
  await begin(4);
  await answer(true);
  await takePhoto();
  await takePhoto();
  const message = shown as PatientNewMessageViewModel;
  // `older` joins the message without an upload, as a document that existed before the case.
  // Discarding must not delete it.
  message.onImagesAttached([...message.attachedImages, { _id: 'older' } as ImageRecord]);
  message.onAttachNewImage();
  await settled();
  message.onAttachNewImage();
  await settled();
  // Two photos, `older`, `letter` and `seen`.
  expect(message.attachedImages).toHaveLength(5);
  await message.onCancel();
  await settled();
  // Sorted, so that the test doesn't depend on the order in which the documents are deleted.
  expect(deleteImage.mock.calls.map(([id]) => id).sort()).toEqual(['far', 'letter', 'near']);
});

test('where the phone shows no photo before, the patient looks at it; skipping leaves out both', async () => {
  [profile, system] = [known, 'android'];
  upload.mockResolvedValue([]);
  await begin(4);
  await answer(true);
  await takePhoto();
  // With a preview, taking the photo isn't enough: the upload starts only when the patient
  // confirms it with `onUse`.
  expect(upload).not.toHaveBeenCalled();
  (shown as UsePhotoViewModel).onUse();
  expect(upload).toHaveBeenCalledOnce();
  (shown as SelectPhotoViewModel).onSkip();
  await settled();
  // The skip happens at the choice of the second photo, so its preview `#use-overview-image` is
  // missing, while the first photo went through both views.
  expect(path.slice(2)).toEqual(['#select-close-image', '#use-close-image', '#select-overview-image', '#new-message']);
});
