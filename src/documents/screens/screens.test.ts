// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { completeConfiguration, config } from '../../config';
import { texts } from '../../localization';
import { homeTable } from '../../localization/texts/tables';
import { fakeServices } from '../../shell/fake-services';
import { heldBy, waysOut } from '../../shell/navigation/opened-form';
import { RequestError } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import type { ImageRecord } from '../model/image-record';
import type { ImageDetailsViewModel } from './details/image-details-view-model';
import { actionsFor } from './document/image-actions';
import { ImageViewModel } from './document/image-view-model';
import { getImageWebLocation, handOverToViewer } from './hand-over';
import { ImageBindingService } from './image-binding-service';
import { ImagesViewModel } from './list/images-view-model';

beforeEach(() => {
  // The shared `texts` object is filled in place, so modules that have already imported it see the
  // English words. This must happen before a view model is built, because `ImagesViewModel` copies
  // the names of its filters on construction.
  Object.assign(texts, homeTable('en'), { _language: 'en' });
  completeConfiguration();
});
afterEach(() => {
  // The configuration is one object for the whole run. Without this reset, the row that keeps all
  // data would also hide "Delete" from later tests.
  config.featuresConfig.disableDeleteData = false;
  localStorage.clear();
  sessionStorage.clear();
});

/**
 * The defaults describe a picture of the user's own, as `docType`, `received` and `sent` are
 * absent. The merge is shallow: passing `images` replaces the whole array.
 */
const record = (fields: Partial<ImageRecord> = {}): ImageRecord => ({
  _id: 'a1',
  images: [{ _id: 'f1', name: 'rash.jpg' }],
  date: '2026-12-01T09:00:00.000Z',
  ...fields,
});

// The last column lists the ids of the actions in their order, and an empty string means that
// nothing is offered.
test.each<[string, Partial<ImageRecord>, { canWrite?: boolean; isDialog?: boolean; keepsAll?: boolean }, string]>([
  ['a picture', {}, {}, 'Edit,View,Delete'],
  ['a file', { docType: 'file_pdf' }, {}, 'Delete'],
  ['a clip from a doctor', { docType: 'file_video', received: true }, {}, ''],
  ['a picture from a doctor', { received: true }, {}, 'Edit,View'],
  ['a picture where nothing is deleted', {}, { keepsAll: true }, 'Edit,View'],
  ['a file of a conversation', { docType: 'file_pdf' }, { isDialog: true }, 'View'],
  ['a picture that somebody has shared', {}, { canWrite: false }, 'View'],
  ['a file that somebody has shared', { docType: 'file_pdf' }, { canWrite: false }, ''],
])('what can be done with %s', (_what, fields, { canWrite = true, isDialog = false, keepsAll = false }, ids) => {
  config.featuresConfig.disableDeleteData = keepsAll;
  // `String` joins an array with commas, so one comparison covers the ids, their order and the
  // empty list.
  expect(String(actionsFor(record(fields), isDialog, canWrite).map(({ id }) => id))).toBe(ids);
});

// A PDF with `docPdfData` opens in the viewer, for editing or, without the right to write, for
// review. On Android, or when that data is absent, the same button downloads.
test.each<[string | undefined, object | undefined, string, string, boolean?]>([
  [undefined, { elementsFill: [] }, 'Open document', 'edit'],
  [undefined, { elementsFill: [] }, 'Open document', 'review', false],
  ['android', { elementsFill: [] }, 'Download', 'download'],
  [undefined, undefined, 'Download', 'download'],
])('the button of a PDF on %s with %j: %s, %s', (system, docPdfData, text, outcome, canWrite = true) => {
  // Both paths write here, the viewer through `loadFile` and the download through its event.
  // Comparing with a single entry therefore also shows that the other path was not taken.
  const done: string[] = [];
  const loadFile = (_record: ImageRecord, action: string) => {
    done.push(action);
    return { bind() {} };
  };
  const viewModel = new ImageViewModel(
    fakeServices({
      nativeShell: { device: { system } as never },
      pdfService: { createPdfViewer: () => ({ loadFile }) as never },
      user: { canWrite, getUserPrivateKey: () => 'key' },
    }),
    { docPdfData: docPdfData as never },
  );
  // Bound before the press, since an event without a listener would leave no trace in `done`.
  viewModel.bind('downloadImageEvent', () => void done.push('download'));
  viewModel.setImage(record({ docType: 'file_pdf' }));
  viewModel.onDownload();
  expect(viewModel.downloadButtonText).toBe(text);
  expect(done).toEqual([outcome]);
});

test('the filter, and what an upload does to it', async () => {
  const images = [record(), record({ _id: 'b2', received: true })];
  // The fake service stores the new record only when it is called: `splice(2, 0, …)` inserts it at
  // index 2, behind the two that exist.
  const uploadAndSaveImages = vi.fn(async () => images.splice(2, 0, record({ _id: 'c3' })));
  // `imagesOf` returns a copy each time, so an array handed out before the upload can't grow. The
  // new record shows up only if the list is computed again.
  const services = fakeServices({
    activeProfileService: { isMainProfileActive: () => true },
    imageService: { imagesOf: () => [...images], uploadAndSaveImages },
    page: {},
  });
  const list = new ImagesViewModel(services, config.featuresConfig.patientImagesCategories[0]!);
  const shown = () => list.shownImages.map(({ _id }) => _id);
  const choose = (filter: string) => {
    list.currentFilter = filter;
    return shown();
  };
  expect(choose('My uploads')).toEqual(['a1']);
  expect(choose('All items')).toEqual(['a1', 'b2']);
  expect(choose('From specialists')).toEqual(['b2']);
  // The filter still stands at "From specialists" here, which would hide the new record because it
  // isn't `received`. The next expectation thus needs both the upload and the reset of the filter.
  await list.onFileUploadAction({ action: { mimeType: 'image/*' } });
  expect([shown(), list.currentFilter]).toEqual([['a1', 'b2', 'c3'], 'All items']);
});

test('who left before the documents were there sees on the way back that they are being read', () => {
  const showLoading = vi.fn();
  // Undefined means not read yet, whereas an empty array means read and without documents.
  let images: ImageRecord[] | undefined;
  const services = fakeServices({
    activeProfileService: { isMainProfileActive: () => true },
    imageService: { getImages: async () => [], imagesOf: () => images },
    page: {},
    viewService: { showLoading },
  });
  const list = new ImagesViewModel(services, config.featuresConfig.patientImagesCategories[0]!);
  list.onViewShown();
  // An empty array is truthy, so the second `onViewShown` must not read again. The single call of
  // `showLoading` comes from the first one.
  images = [];
  list.onViewShown();
  expect(showLoading).toHaveBeenCalledOnce();
});

/**
 * Holds characters that would end a string literal, a line or a script element if the text were
 * pasted into code unescaped: both kinds of quotes, a backslash, a closing tag, a line break and
 * U+2028.
 */
const hostile = record({
  description: `it's "small" \\ </script>\n\u2028`,
  images: [{ _id: 'f1', name: "o'hara.jpg" }],
});

// iOS gets a relative address and Android an absolute one with a parameter, so recognizing the
// loaded page has to work for both forms.
test.each([
  ['ios', 'image.en.html'],
  ['android', 'https://app.example/m/image.en.html?isPhoneGap=true'],
] as const)('the viewer page gets everything as data, and once, on %s', (system, address) => {
  // Keeps the listeners by event name, so the test can fire the viewer's events itself and in a
  // chosen order.
  const handlers: Record<string, (event: { url?: string }) => void> = {};
  const scripts: string[] = [];
  const viewer = {
    addEventListener: (event: string, handler: (typeof handlers)[string]) => {
      handlers[event] = handler;
    },
    // The code is only collected here. It runs further down, where its arguments can be caught.
    executeScript: ({ code }: { code: string }) => scripts.push(code),
  };
  const openPage = vi.fn(() => viewer as never);
  const bar: string[] = [];
  // These two entries come back as the second and third argument of `prepareData`, behind the
  // document and before the private key.
  localStorage.setItem('vemoraUrl', 'app.example');
  localStorage.setItem('sessionCookie', 's:1');
  const services = fakeServices({
    nativeShell: {
      device: { system } as never,
      openPage,
      hideStatusBar: () => bar.push('hide'),
      showStatusBar: () => bar.push('show'),
    },
    page: { isNativeShell: true },
    site: { root: 'https://app.example' },
    user: { getUserPrivateKey: () => 'a/b' },
  });
  handOverToViewer(services, hostile);
  // A network's login page may load in place of the viewer page. It must not receive the document
  // or the key, and it must not use up the one delivery either.
  handlers.loadstop!({ url: 'https://hotel.example/wifi' });
  // `new URL` turns the relative address into the full one that a browser reports, and leaves the
  // absolute one as it is.
  handlers.loadstop!({ url: new URL(address, location.href).href });
  // One more load, this time without an address, after the data has been delivered. Together with
  // the foreign page that makes three loads, yet only one script may result.
  handlers.loadstop!({});
  handlers.exit!({});
  expect(openPage).toHaveBeenCalledWith(address);
  expect(bar).toEqual(['hide', 'show']);
  expect(scripts).toHaveLength(1);
  // Runs the script as real JavaScript with a `prepareData` that returns its arguments. A wrongly
  // escaped character would cause a syntax error or a changed value, which a comparison of the
  // source text could miss.
  const received: string[] = new Function('prepareData', `return ${scripts[0]}`)((...values: string[]) => values);
  // Only the first argument is JSON. The others arrive as plain strings, so they are compared
  // without parsing.
  expect([JSON.parse(received[0]!), ...received.slice(1)]).toEqual([hostile, 'app.example', 's:1', 'a/b']);
});

test('on the web the viewer page finds the document in the storage, and a window that never opened leaves no key there', () => {
  // The fake clock has to be in place before the hand-over, or the timer that empties the storage
  // would run on the real one.
  vi.useFakeTimers();
  const openWindow = vi.fn();
  const services = fakeServices({
    nativeShell: { openWindow },
    page: { isNativeShell: false },
    site: { prepareUrl: (address) => address },
    user: { getUserPrivateKey: () => 'a/b' },
  });
  handOverToViewer(services, hostile);
  expect(JSON.parse(localStorage.getItem('currentImageData')!)).toEqual(hostile);
  expect(localStorage.getItem('currentUserPrivateKey')).toBe('a/b');
  expect(openWindow).toHaveBeenCalledWith('/image', '_blank', 'noopener');
  // No window has read the entries, so only the timer can remove them. Both the document and the
  // key must be gone after one minute.
  vi.advanceTimersByTime(60_000);
  vi.useRealTimers();
  expect([localStorage.getItem('currentImageData'), localStorage.getItem('currentUserPrivateKey')]).toEqual([
    null,
    null,
  ]);
  // The path `/m/` and the part after `#` are dropped, and `desktop=1` is carried over. The next
  // line shows that `desktop=10` doesn't count as `desktop=1`.
  expect(getImageWebLocation('https://app.example/m/?desktop=1#view-image')).toBe('/image?desktop=1');
  expect(getImageWebLocation('https://app.example/m/?desktop=10')).toBe('/image');
});

/** Makes the service with fakes of all that it calls when a picture is changed or deleted. */
function setUp({ isConfirmed = true } = {}) {
  const showConfirm = vi.fn(async (_question: string) => isConfirmed);
  const leave = vi.fn();
  // Answers with the standard record and the changes laid over it, so a caller gets a complete
  // record back.
  const updateImage = vi.fn(async (_id: string, changes: object) => ({ ...record(), ...changes }) as ImageRecord);
  const deleteImage = vi.fn(async () => {});
  // The description contains an HTML entity, as the stored text does in the test of the details.
  const readImage = async () => record({ description: 'Arm &amp; leg', type: '1' });
  // The service hands the view model of the details to `navigateToView` instead of returning it,
  // so the fake keeps the last one for the test.
  let current: object | undefined;
  const service = new ImageBindingService(
    fakeServices({
      activeProfileService: { bind: () => () => {} },
      dialogs: { showConfirm, showMessage: async () => {} },
      imageService: { bind: () => () => {}, readImage, updateImage, deleteImage },
      loadingTool: { guardSlowSave: (work) => work, tellSaved() {} },
      viewService: {
        leave,
        navigateToView: (_view: unknown, viewModel: unknown) => {
          current = viewModel as object;
          return undefined as never;
        },
      },
    }),
  );
  return { service, showConfirm, leave, updateImage, deleteImage, current: () => current };
}

test.each([
  ['a computer', 'the account holder', true],
  ['a computer', 'a member of the family', false],
  ['a phone', 'a member of the family', true],
])('on %s the list of %s offers the page for large pictures: %s', (device, person, isOffered) => {
  const services = fakeServices({
    activeProfileService: { isMainProfileActive: () => person === 'the account holder' },
    page: { isDesktopApp: device === 'a computer' },
  });
  const list = new ImagesViewModel(services, config.featuresConfig.patientImagesCategories[0]!);
  // On a phone the getter is true without asking for the profile. On a computer the answer is that
  // of `isMainProfileActive`.
  expect(list.allowsLargeFiles).toBe(isOffered);
});

test('the details of a picture: shown decoded, saved as typed, and still there after a failure', async () => {
  const { service, leave, updateImage, current } = setUp();
  const stored = record({ description: 'Arm &amp; leg', type: '1' });
  service.navigateToImageDetails(stored);
  const details = current() as ImageDetailsViewModel;
  expect(details.description).toBe('Arm & leg');
  // Decoding alone must not count as a change: "Arm & leg" differs from the stored text, yet the
  // untouched form holds nobody back.
  expect(heldBy(details)).toEqual([]);

  details.description = 'Arm & <b>leg</b>';
  expect(heldBy(details)).toEqual(waysOut);
  // Only the next save fails. Later calls use the implementation from `setUp` again.
  updateImage.mockRejectedValueOnce('offline');
  void details.onDone();
  await vi.waitFor(() => expect(details.loading).toBe(false));
  // A failed save keeps the typed text and doesn't leave the screen, so the user can try again.
  expect([details.description, leave.mock.calls.length]).toEqual(['Arm & <b>leg</b>', 0]);

  // Two presses at once must save once. The two calls counted below are the failed save and this
  // one.
  await Promise.all([details.onDone(), details.onDone()]);
  expect(leave).toHaveBeenCalledExactlyOnceWith(details);
  expect(updateImage).toHaveBeenCalledTimes(2);
  // Only the changed field is sent, without `type`, and the text goes out as typed, not encoded.
  // `slice` leaves out further arguments, which don't matter here.
  expect(updateImage.mock.lastCall!.slice(0, 2)).toEqual(['a1', { description: 'Arm & <b>leg</b>' }]);
});

// A picture that was sent gets an additional sentence in the question. The last column counts the
// deletions, so declining must lead to none.
test.each([
  [true, true, "this image?\nIt was sent to a specialist and won't be visible anymore.", 1],
  [false, false, 'this image?', 0],
])('deleting a picture (sent: %s, confirmed: %s)', async (sent, isConfirmed, question, calls) => {
  const { service, showConfirm, deleteImage } = setUp({ isConfirmed });
  await service.deleteImage(record({ sent }));
  // Only the end is compared. For a picture that wasn't sent, this also proves that no warning
  // follows the question.
  expect(showConfirm.mock.calls[0]![0].endsWith(question)).toBe(true);
  expect(deleteImage).toHaveBeenCalledTimes(calls);
});

// With 404 the screen itself tells that the picture is gone, and no message appears. With 500
// there is a message in addition. The last column counts the messages for this first document.
test.each([
  ['was deleted elsewhere', 404, 'imageNotFound', 0],
  ['couldn’t be read', 500, 'serverErrorMessage', 1],
] as const)('a document of a message that %s says so', async (_, status, text, messages) => {
  const showMessage = vi.fn();
  const service = new ImageBindingService(
    fakeServices({
      activeProfileService: { bind: () => () => {} },
      dialogs: { showMessage },
      imageService: {
        bind: () => () => {},
        getDownloadUlr: () => 'file',
        getImages: async () => [],
        readImage: () => Promise.reject(RequestError.of({ status })),
      },
      loadingTool: { guardSlowReadForElement: (_element, _overlay, work, onError) => void work.catch(onError) },
      page: { isNativeShell: false },
      requests: { ajax: () => Promise.reject(RequestError.of({ status })) },
      nativeShell: { device: {} as never },
      pdfService: { createPdfViewer: () => ({}) as never },
      user: { getUserPrivateKey: () => 'key' },
      viewService: {
        isBound: () => true,
        navigateToView: () => undefined as never,
        // Passes the failure straight to the handler that the service supplied, with no loading
        // indicator in between.
        showLoading: (_view, work, _overlay, onError) => void work.catch(onError),
      },
    }),
  );
  service.openImageView(record());
  await vi.waitFor(() => expect(service.imageView.viewModel!.problem).toBe(texts[text]));
  expect(showMessage).toHaveBeenCalledTimes(messages);
  service.navigateToImage(record({ docType: 'file_pdf' }));
  // The PDF adds exactly one message for either status: the total goes from 0 to 1 after a 404,
  // and from 1 to 2 after a 500.
  await vi.waitFor(() => expect(showMessage).toHaveBeenCalledTimes(messages + 1));
  expect(String(showMessage.mock.lastCall)).toContain(texts[text]);
});

test('a document that opens slowly is still read for its person when somebody else is shown by then', async () => {
  // Two bare objects are enough as servers, because the fakes only compare which one they are
  // given.
  const [daughter, mother] = [{ person: 'daughter' }, { person: 'mother' }] as Services['server'][];
  // The default is evaluated at each call. A read that doesn't pass its server gets the current
  // one, which is the mother's by then, and fails with 404.
  const ofDaughter = async <Reply>(reply: Reply, server = services.server): Promise<Reply> =>
    server === daughter ? reply : Promise.reject(RequestError.of({ status: 404 }));
  const services = fakeServices({
    activeProfileService: { bind: () => () => {} },
    imageService: {
      bind: () => () => {},
      // Switches the person in the middle of opening, just when the list is read.
      async getImages() {
        services.server = mother!;
        return [];
      },
      getImageDataUri: (_record, server) => ofDaughter('data:knee', server),
      // The thumbnail fails on purpose, so the picture's source can only come from
      // `getImageDataUri`.
      getImageThumbnailDataUri: () => Promise.reject(''),
      readImage: (_id, server) => ofDaughter(record(), server),
    },
    nativeShell: { device: {} as never },
    pdfService: { createPdfViewer: () => ({}) as never },
    server: daughter!,
    user: { getUserPrivateKey: () => 'key' },
    viewService: { navigateToView: () => undefined as never, showLoading: () => {} },
  });
  const screens = new ImageBindingService(services);
  screens.openImageView(record());
  // This value appears only if the daughter's server, taken before the switch, was passed on to
  // the read of the picture.
  await vi.waitFor(() => expect(screens.imageView.viewModel!.imageSrc).toBe('data:knee'));
});
