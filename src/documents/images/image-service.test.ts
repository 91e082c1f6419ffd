/*
 * Tests the image service with the real cache, storage and profile services, while the server and
 * the network are mocks. Pages made by `openPage` within a test share one fake `localStorage`, so
 * a second page acts as a reload or as another window. Two variables are set anew before each
 * test: `server` is what a read of the list answers, and `dates` tells the cache when the
 * documents last changed. The tests alter them and then check the order of ids, the number of
 * requests and what is left in storage.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import { english } from '../../localization/texts/english';
import { fakeServices } from '../../shell/fake-services';
import { RequestError } from '../../shell/requests/request-error';
import { ActiveProfileService } from '../../shell/storage/active-profile-service';
import { CacheService } from '../../shell/storage/cache-service';
import { FakeStorage } from '../../shell/storage/fake-storage';
import { personShown } from '../../shell/storage/person-shown';
import { StorageService } from '../../shell/storage/storage-service';
import type { User } from '../../shell/user/user';
import type { ImageRecord } from '../model/image-record';
import type { ImagePreviewViewModel } from '../upload/preview/image-preview-view-model';
import { ImageService } from './image-service';

let server: ImageRecord[];
/**
 * The user object of each page holds this same object, so a date set here during a test reaches
 * the pages that are already open.
 */
let dates: Record<string, string>;
const getWhere = vi.fn();
const ajax = vi.fn();
const deleteOne = vi.fn();
const updateOne = vi.fn();
const showMessage = vi.fn();

const record = (_id: string, day: number, fields: Partial<ImageRecord> = {}): ImageRecord => ({
  _id,
  date: `2026-03-0${day}T10:00:00Z`,
  images: [{ _id: `${_id}-file`, name: `${_id}.jpg` }],
  ...fields,
});

/** Opens a new page for the user. The device's cache still has what the previous page has stored. */
function openPage(user: Partial<User> = {}, fakes: Parameters<typeof fakeServices>[0] = {}) {
  const services = fakeServices({
    page: { storage: localStorage },
    site: { isOnLine: () => true },
    user: { id: 'me', dates, getUserPrivateKey: () => 'key', ...user },
    reports: {
      // Throws the error again, so that a problem which would merely be reported isn't swallowed
      // by a silent fake.
      trackError: (error) => {
        throw error;
      },
    },
    requests: { ajax, apiUrl: (path) => `/api/v1/${path}` },
    server: {
      // A getter, because the person can change during a test, and `activeProfileService` is put
      // in place only after this object has been made.
      get person(): string {
        return personShown(services);
      },
      image: { getWhere, deleteOne, updateOne } as never,
    },
    dialogs: { showMessage },
    loadingTool: { guardSlowDelete: (work) => work, guardSlowSave: (work) => work },
    pageLife: {
      async catchUp() {
        // One second ahead of now, so that the date is later than that of a read made just before,
        // even within the same millisecond.
        dates.images = new Date(Date.now() + 1000).toISOString();
      },
    },
    ...fakes,
  });
  // These take the place of the fakes before `ImageService` is created, and they all get the same
  // `services` object, through which they find each other.
  services.activeProfileService = new ActiveProfileService(services);
  services.storageService = new StorageService(services);
  services.cacheService = new CacheService(services);
  return { images: new ImageService(services), profiles: services.activeProfileService };
}

const idsOf = (records: readonly ImageRecord[]) => records.map(({ _id }) => _id).join(' ');

beforeEach(() => {
  // Clears the recorded calls but keeps the implementations. That is why `getWhere`, which some
  // tests make fail, gets its normal answer again below.
  vi.clearAllMocks();
  Object.assign(texts, english);
  vi.stubGlobal('clientConfig', { featureSettings: { largeDbItems: [] } });
  vi.stubGlobal('localStorage', new FakeStorage());
  vi.stubGlobal('sessionStorage', new FakeStorage());
  // Out of order on purpose: days 1, 3 and 2 must come out as 3, 2, 1. One record has no category
  // and another an empty one, and both count as uncategorised.
  server = [record('old', 1), record('new', 3, { category: 'Teeth' }), record('middle', 2, { category: '' })];
  dates = { images: '2026-03-04T00:00:00.000Z' };
  // Answers a copy, as a real server would. Otherwise a record pushed to `server` later would also
  // appear in the list that the page holds.
  getWhere.mockImplementation(async () => structuredClone(server));
  deleteOne.mockResolvedValue('"now"');
});

test('the list comes from the device until the server names a newer date', async () => {
  const { images } = openPage();
  expect(idsOf(await images.getImages())).toBe('new middle old');
  expect(idsOf(await images.getImages(''))).toBe('middle old');
  expect(idsOf(await images.getImages('Teeth'))).toBe('new');
  // The second page has nothing in memory and finds the list in `localStorage`, so the count of
  // requests stays at 1.
  expect(idsOf(await openPage().images.getImages())).toBe('new middle old');
  expect(getWhere).toHaveBeenCalledTimes(1);

  server.push(record('newest', 5));
  dates.images = new Date(Date.now() + 1000).toISOString();
  const changed = vi.fn();
  images.bind('imagesChanged', changed);
  await images.refreshImages();
  expect(idsOf(await images.getImages())).toBe('newest new middle old');
  expect([getWhere.mock.calls.length, changed.mock.calls.length]).toEqual([2, 1]);
});

test('what comes while the list is on its way is read as well', async () => {
  const { images } = openPage();
  // The list as it was when the request began. It is sent as the late answer, after `newest` has
  // been added on the server.
  const before = structuredClone(server);
  let answer: (records: ImageRecord[]) => void = () => {};
  getWhere.mockImplementationOnce(
    () =>
      new Promise((resolve) => {
        answer = resolve;
      }),
  );
  const reading = images.getImages();
  await vi.waitFor(() => expect(getWhere).toHaveBeenCalledOnce());
  server.push(record('newest', 5));
  // Joins while the first read is still open. The service has to wait for that answer, discard it
  // as old and read again, which then gets the default answer with `newest`.
  const refreshing = images.refreshImages(true);
  answer(before);
  await Promise.all([reading, refreshing]);
  expect(idsOf(images.images!)).toBe('newest new middle old');
});

test('what another window has read already is new here all the same', async () => {
  const [here, there] = [openPage().images, openPage().images];
  for (const images of [here, there]) await images.getImages();
  server.push(record('newest', 5));
  dates.images = new Date(Date.now() + 1000).toISOString();
  expect(idsOf(await there.getImages())).toBe('newest new middle old');
  // This page still holds the old list in memory. It must notice that its own copy is out of date,
  // although the shared cache is current, and take the list from there: two requests in all, not
  // three.
  expect(idsOf(await here.getImages())).toBe('newest new middle old');
  expect(getWhere).toHaveBeenCalledTimes(2);
});

test.each([
  ['says so', { dataVisible: false }, ''],
  ['was loaded before', { dataVisible: true }, 'Not shared'],
])('what a patient has taken back is not shown from the copy when the page %s', async (_, user, problem) => {
  // Leaves a copy on the device, so that there is something which could wrongly be shown.
  await openPage({ isShare: true, dataVisible: true }).images.getImages();
  dates.images = new Date(Date.now() + 1000).toISOString();
  getWhere.mockRejectedValue(RequestError.of({ status: 401 }));
  const { images } = openPage({ isShare: true, ...user });
  expect([await images.getImages(), images.problem]).toEqual([[], problem]);
  // The first page made one request. With `dataVisible: false` the second page doesn't ask at all;
  // otherwise it asks and is refused.
  expect(getWhere).toHaveBeenCalledTimes(problem ? 2 : 1);
});

test('without a connection the old copy is shown, and new documents are still answered', async () => {
  await openPage().images.getImages();
  dates.images = new Date(Date.now() + 1000).toISOString();
  getWhere.mockRejectedValue(RequestError.of({ status: 0 }));
  expect(idsOf(await openPage().images.getImages())).toBe('new middle old');

  // With the stored copy gone, a failed read leaves an empty list and a message that depends on
  // the status.
  localStorage.clear();
  const { images } = openPage();
  for (const status of [401, 0]) {
    getWhere.mockRejectedValue(RequestError.of({ status }));
    expect(await images.getImages()).toEqual([]);
    expect(images.problem).toContain(status ? 'Session expired' : 'offline');
  }
  expect(idsOf(await images.addNewImages([record('sent', 5)]))).toBe('sent');
  getWhere.mockImplementation(async () => server);
  // The document that was added must not be mistaken for the complete list.
  expect(idsOf(await images.getImages())).toBe('new middle old');
});

test('a new document takes the place of the one with its id; one made for signing stays out', async () => {
  const { images } = openPage();
  await images.getImages();
  const added = [record('old', 6), record('to-sign', 7, { docPdfData: { forPatient: true } })];
  expect(await images.addNewImages(added)).toBe(added);
  // The record `old` moves from day 1 to day 6 and so from last to first, without a duplicate. The
  // answer above is still the complete array that was passed in, with `to-sign`.
  expect(idsOf(await images.getImages())).toBe('old new middle');
  expect(getWhere).toHaveBeenCalledTimes(1);
});

test('the files in the preview are saved, also when others were chosen over it', async () => {
  const input = { files: [new File([''], 'knee.pdf')] };
  const send = vi.fn(async () => []);
  let preview: ImagePreviewViewModel | undefined;
  const { images } = openPage(undefined, {
    dialogs: { checkForOffline: () => false },
    imageFileUpload: {
      fileUploadElement: input as never,
      selectUploadImages: async () => {},
      getUploadData() {
        // Built from the files chosen at the moment of the call, so the result shows when the
        // service asked for it.
        const form = new FormData();
        for (const file of input.files) form.append('image', file);
        return form;
      },
    },
    recordSender: { send: send as never },
    viewService: {
      leave: () => true,
      navigateToView: (_view: unknown, viewModel: unknown) => {
        preview = viewModel as ImagePreviewViewModel;
        return undefined as never;
      },
    },
  });
  const saving = images.uploadAndSaveImages();
  await vi.waitFor(() => expect(preview).toBeDefined());
  // Another choice while the preview is open. A form built only after `onUse` would hold this file
  // instead of `knee.pdf`.
  input.files = [new File([''], 'refused.mp4')];
  preview!.onUse();
  await saving;
  expect(JSON.stringify(send.mock.calls)).toMatch(/knee.pdf/);
});

test('documents of a family member are neither kept nor mixed with those of others', async () => {
  const { images, profiles } = openPage();
  await images.getImages();
  profiles.setId('child');
  let answer: (records: ImageRecord[]) => void = () => {};
  getWhere.mockImplementationOnce(
    () =>
      new Promise((resolve) => {
        answer = resolve;
      }),
  );
  const late = images.getImages();
  await vi.waitFor(() => expect(getWhere).toHaveBeenCalledTimes(2));
  // The profile changes back before the child's list arrives. That answer must be dropped, and the
  // pending call must resolve with the list of the person shown now.
  profiles.setId('me');
  answer([record('of-child', 1)]);
  expect(idsOf(await late)).toBe('new middle old');
  expect(idsOf(await images.getImages())).toBe('new middle old');
  expect(localStorage.getItem('meimages')).not.toContain('of-child');
});

test('small pictures stay on the device as long as their documents', async () => {
  // Only these timers are faked. Dates stay real, and promises settle as usual.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  vi.stubGlobal(
    'FileReader',
    class {
      result = '';
      onload = () => {};
      readAsDataURL(file: { text: string }) {
        this.result = file.text;
        // Calls `onload` a little later, as a real reader does, so a handler assigned after
        // `readAsDataURL` is still called.
        queueMicrotask(() => this.onload());
      }
    },
  );
  // The content is the requested address, so the result tells which file was fetched.
  ajax.mockImplementation(async (url: string) => ({ text: `data:text/html;base64,${url}` }));
  const { images } = openPage();
  const [newest, middle] = (await images.getImages()) as [ImageRecord, ImageRecord];
  // The file's type is dropped, so a browser never opens it as a web page.
  const address = 'data:application/octet-stream;base64,/api/v1/imageFile/new/new-file/new.jpg/thumbnail';
  expect(await images.getImageThumbnailDataUri(newest)).toBe(address);
  await images.getImageThumbnailDataUri(middle);
  await images.deleteImage('middle');
  // Lets delayed work finish before the storage is checked.
  await vi.runAllTimersAsync();

  const next = openPage();
  expect(await next.images.getImageThumbnailDataUri(newest)).toBe(address);
  // One request for each of the two pictures on the first page, none on the second. The thumbnail
  // of `middle` has gone with its document.
  expect(ajax).toHaveBeenCalledTimes(2);
  expect(JSON.parse(localStorage.getItem('methumbnails')!)).toEqual({ new: address });
  vi.useRealTimers();
});

test('a face is asked for once there is a connection, once at a time, and not again after a failure', async () => {
  let isOnLine = false;
  const { images } = openPage({}, { site: { isOnLine: () => isOnLine } });
  ajax.mockRejectedValue(RequestError.of({ status: 500 }));
  await expect(images.loadAvatarDataUri('d1-1')).rejects.toThrow();
  // The offline attempt must not count as the one request, or the face would stay missing after
  // the connection returns.
  expect(ajax).not.toHaveBeenCalled();
  isOnLine = true;
  // Both calls share one request. Its rejected promise is kept, so the third call below fails as
  // well without asking again.
  const loads = [images.loadAvatarDataUri('d1-1'), images.loadAvatarDataUri('d1-1')];
  for (const load of loads) await expect(load).rejects.toThrow();
  await expect(images.loadAvatarDataUri('d1-1')).rejects.toThrow();
  expect(ajax).toHaveBeenCalledTimes(1);
  expect(images.getAvatarDataUri('d1-1')).toBeNull();
});

test.each([
  ['gone from the list', true, 'goneElsewhere'],
  ['still there', false, 'serverErrorMessage'],
] as const)('a change that the server refuses of a document that is %s', async (_, isGone, text) => {
  const { images } = openPage();
  await images.getImages();
  // Assigns a new array; the mock reads the variable at each call, so the next read lacks `old`.
  // The page still holds it and can learn of the loss only by reading again.
  if (isGone) server = server.filter(({ _id }) => _id !== 'old');
  updateOne.mockRejectedValue(RequestError.of({ status: 500 }));
  await expect(images.updateImage('old', { description: 'Rash' })).rejects.toThrow();
  expect(showMessage).toHaveBeenCalledWith(expect.objectContaining({ message: texts[text] }));
  expect(idsOf(await images.getImages())).toBe(isGone ? 'new middle' : 'new middle old');
});
