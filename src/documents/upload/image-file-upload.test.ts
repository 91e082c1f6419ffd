// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import { fakeServices } from '../../shell/fake-services';
import { ImageFileUpload } from './image-file-upload';

/**
 * 200 of these are 209,715,200 bytes, which the table below accepts, while a single byte more is
 * refused.
 */
const MEGABYTE = 1024 ** 2;
const showMessage = vi.fn();
const showConfirm = vi.fn();
/**
 * The fake shell holds this very object, so a test can change `system` after the upload has been
 * created.
 */
const device = { system: undefined as 'android' | undefined };
/** whether the application may use Android's camera: before the upload, and after the user was asked */
let camera: [before: boolean, asked: boolean];
let upload: ImageFileUpload;

beforeEach(() => {
  document.body.innerHTML = '';
  vi.clearAllMocks();
  device.system = undefined;
  camera = [true, true];
  Object.assign(texts, {
    selectValidFilesNew: 'images, video, text',
    selectImageOrPdf: 'image or pdf',
    maxImageSizeWarning: 'at most {0} MB',
    durationError: 'too long',
    selectCorrectVideo: 'no video',
  });
  // A new instance for each test, because it remembers its input element, its mode and the last
  // pick.
  upload = new ImageFileUpload(
    fakeServices({
      dialogs: { showMessage, showConfirm },
      nativeShell: {
        device: device as never,
        isPresent: true,
        permissions: { has: async () => camera[0], request: async () => camera[1] },
      },
      page: { isDesktopApp: false },
      reports: {
        // Throwing makes an unexpected error surface in the test run instead of being recorded
        // quietly.
        trackError: (error) => {
          throw error;
        },
      },
    }),
  );
});

/** length in seconds that the browser finds in a video; negative if the video can't be read */
let seconds: number;
vi.stubGlobal('URL', { createObjectURL: () => 'blob:1', revokeObjectURL: () => {} });
Object.defineProperties(HTMLVideoElement.prototype, {
  duration: { get: () => seconds },
  src: {
    // No video is loaded in the tests, so setting the source announces the outcome itself. The
    // timer delays the event until listeners added right after the assignment are in place.
    set(this: HTMLVideoElement) {
      setTimeout(() => this.dispatchEvent(new Event(seconds < 0 ? 'error' : 'loadedmetadata')));
    },
  },
});

/** Chooses files. Resolves with the message that the user reads, or with "taken". */
async function pick(names: string[], { size = 1000, length = 10, isSingle = false } = {}): Promise<string> {
  seconds = length;
  const input = upload.fileUploadElement;
  // The listener must exist before the choice starts: without Android nothing is awaited, and the
  // click happens during the call of `selectUploadImages`.
  const opened = new Promise((resolve) => input.addEventListener('click', resolve, { once: true }));
  const picked = upload.selectUploadImages({ imageAndPdf: isSingle }).then(() => 'taken');
  await opened;
  // The size is shared among the files, so two archives with 200 MB in total have 100 MB each.
  // Plain objects suffice and need no real content.
  const files = names.map((name) => ({ name, size: size / names.length }));
  // `configurable` lets a second pick in the same test replace the files of the same input.
  Object.defineProperty(input, 'files', { value: files, configurable: true });
  const told = new Promise<string>((resolve) => showMessage.mockImplementation(resolve));
  input.dispatchEvent(new Event('change'));
  // A refused choice never settles `picked`, so the message is then the only thing that can end
  // the race.
  return Promise.race([picked, told]);
}

// The limits lie close together: 45.9 seconds pass and 46 don't. A wrong kind is reported before a
// wrong size, as the page of 300 MB shows. In the last row the length of 90 has no effect, because
// only the first file is examined as a video.
test.each([
  [['rash.JPG', 'letter.docx', 'ct.zip'], {}, 'taken'],
  [['rash.jpg', 'page.html'], {}, 'images, video, text'],
  [['IM0001'], {}, 'images, video, text'],
  [['letter.docx'], { isSingle: true }, 'image or pdf'],
  [['test.PDF'], { isSingle: true }, 'taken'],
  [['ct.zip', 'ct2.zip'], { size: 200 * MEGABYTE }, 'taken'],
  [['ct.zip'], { size: 200 * MEGABYTE + 1 }, 'at most 200 MB'],
  [['page.html'], { size: 300 * MEGABYTE }, 'images, video, text'],
  [['walk.mov'], { length: 45.9 }, 'taken'],
  [['walk.mov'], { length: 46 }, 'too long'],
  [['walk.mov'], { length: 0.5 }, 'no video'],
  [['walk.mov'], { length: Number.NaN }, 'no video'],
  [['walk.mov'], { length: -1 }, 'no video'],
  [['knee.png', 'walk.mov'], { length: 90 }, 'taken'],
])('%j %j: %s', async (names, options, expected) => {
  expect(await pick(names, options)).toBe(expected);
});

test('a phone with Android asks before a video leaves; who declines may choose again', async () => {
  device.system = 'android';
  showConfirm.mockResolvedValueOnce(false);
  const declined = pick(['walk.mov']);
  await vi.waitFor(() => expect(showConfirm).toHaveBeenCalled());
  expect(await pick(['knee.png'])).toBe('taken');
  expect(showMessage).not.toHaveBeenCalled();
  // `race` prefers the earlier entry if both are settled, so "open" proves that the declined
  // choice is still pending, even after the later one succeeded.
  expect(await Promise.race([declined, Promise.resolve('open')])).toBe('open');
});

// The pair tells whether the permission exists and what asking for it would yield. With `[true,
// false]` the camera is available without asking; videos and other systems never get it.
test.each([
  ['android', 'image/*', [true, false], true],
  ['android', undefined, [false, true], true],
  ['android', undefined, [false, false], false],
  ['android', 'video/*', [true, false], false],
  [undefined, 'image/*', [true, false], false],
] as const)(
  '%s: a choice of %s by somebody who allows %j has the camera: %s',
  async (system, mimeType, allowed, has) => {
    device.system = system;
    camera = [...allowed];
    const opened = new Promise<boolean>((resolve) => {
      const input = upload.fileUploadElement;
      // Looks at the attribute at the moment of the click, since that is when the picker would
      // open.
      vi.spyOn(input, 'click').mockImplementation(() => resolve(input.hasAttribute('capture')));
    });
    // Not awaited, because no file is chosen and the promise stays pending.
    void upload.selectUploadImages({ mimeType });
    expect(await opened).toBe(has);
  },
);

test('the form sends its fields in their order, and only what was given', () => {
  // The entry of the file input is left out. Fields that weren't given are still present, as empty
  // strings.
  const sent = [...upload.getUploadData({ category: 'Teeth' })].filter(([name]) => name !== 'image');
  expect(sent).toEqual([
    ['shareId', ''],
    ['description', ''],
    ['type', ''],
    ['date', ''],
    ['is_public', ''],
    ['img_info', ''],
    ['category', 'Teeth'],
  ]);
});
