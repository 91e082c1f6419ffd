/*
 * Supplies simulated services and sample records to picture controls. Pictures are painted on a
 * canvas and kept by size and hue, and the hue follows from the id, so a record looks the same
 * each time. The id also selects the behaviour: one that begins with `slow` or `broken` delays or
 * fails a load. The sample records below use ids that the services treat specially, such as
 * `converting` and `deleted`.
 */
import { formatDate, scheduledDatesHelper } from '../localization';
import { readDevice } from '../platform/native-shell/device';
import { fakeServices } from '../shell/fake-services';
import { wait } from '../shell/helpers/wait';
import { AppState } from '../shell/hooks/app-state';
import { RequestError } from '../shell/requests/request-error';
import {
  type DocumentCardInfo,
  extensionOf,
  isGroup,
  isPicture,
  isVideo,
  type ListedDocument,
  nameOf,
} from '../widgets/pictures';

/** Draws a picture of hills, which stands in for a photograph. */
function paint(width: number, height: number, hue: number): string {
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  const context = canvas.getContext('2d')!;
  const sky = context.createLinearGradient(0, 0, 0, height);
  sky.addColorStop(0, `hsl(${hue} 60% 80%)`);
  sky.addColorStop(1, `hsl(${hue + 40} 80% 92%)`);
  context.fillStyle = sky;
  context.fillRect(0, 0, width, height);
  // Draws three ranges of hills from back to front. Each is lower and darker than the one before
  // and covers its foot, so the order matters.
  for (const [level, lightness] of [
    [0.55, 60],
    [0.7, 45],
    [0.85, 32],
  ] as const) {
    context.fillStyle = `hsl(${hue} 35% ${lightness}%)`;
    context.beginPath();
    context.moveTo(0, height);
    // The wave moves the ridge by up to 8% of the height around its level. `level * hue` shifts
    // the wave, so that the ranges do not run in parallel.
    for (let x = 0; x <= width; x += 4)
      context.lineTo(x, height * (level + 0.08 * Math.sin((x / width) * 7 + level * hue)));
    context.lineTo(width, height);
    context.fill();
  }
  return canvas.toDataURL('image/jpeg', 0.8);
}

const painted = new Map<string, string>();
/**
 * Paints each combination of size and hue once. Later calls get the same data URI from the map,
 * which is never emptied.
 */
function picture(width: number, height: number, hue: number) {
  const key = `${width} ${height} ${hue}`;
  const known = painted.get(key) ?? paint(width, height, hue);
  painted.set(key, known);
  return known;
}

/**
 * Turns an id into a hue from 0 to 359. For "a", with the code 97, the sum is 97 * 37 = 3589, and
 * 3589 % 360 = 349.
 */
const hueOf = (id: string) => [...id].reduce((sum, character) => sum + character.charCodeAt(0) * 37, 0) % 360;

/** Videos that are still being converted, by id, with the number of requests until they are ready. */
const converting = new Map([['converting', 12]]);

/** Services that picture controls need on the workbench. The id of a record selects what is simulated for it, such
 *  as an error. */
export const pictureServices = fakeServices({
  appState: new AppState(),
  pictures: {
    getAvatarDataUri: (id) => (id === 'held-1' ? picture(80, 80, 200) : null),
    async loadAvatarDataUri(id) {
      await wait(id.startsWith('slow') ? 1e9 : 500);
      if (id.startsWith('broken')) throw new Error('No connection');
      return id.includes('-') ? picture(80, 80, hueOf(id)) : 'data:';
    },
    async getImageThumbnailDataUri({ _id = '', thumbnailSize: { width, height } = { width: 100, height: 100 } }) {
      await wait(_id.startsWith('slow') ? 1e9 : 100);
      if (_id.startsWith('broken')) throw RequestError.of({ status: 404 });
      // Rounds the hue to steps of 20, so that a size needs at most 19 paintings: 349 / 20 = 17.45
      // becomes 17, which gives 340.
      return picture(width, height, Math.round(hueOf(_id) / 20) * 20);
    },
    // `clips` is declared further down. That works because this body runs only when a control asks
    // for the images.
    getImages: async () => clips.filter(({ _id }) => _id !== 'deleted'),
    async refreshImageData(id) {
      await wait(100);
      // Counts down for each id. `converting` starts at 12, so eleven requests report processing
      // and the twelfth reports the end. An id that is not in the map is ready at once.
      const left = (converting.get(id) ?? 0) - 1;
      converting.set(id, left);
      return { _id: id, docType: 'file_video', videoProcessing: left > 0 };
    },
    // The date is fixed, so that a card looks the same on any day. Months count from 0, so this is
    // the second of April.
    getImageUI: (record): DocumentCardInfo => ({
      isImage: isPicture(record),
      isVideoImage: isVideo(record),
      isGroupImage: isGroup(record),
      isPdf: record.docType === 'file_pdf',
      isDoc: record.docType === 'file_doc',
      documentDisplayName: isPicture(record) ? '' : nameOf(record),
      docExt: extensionOf(record) || ' ',
      description: '',
      date: formatDate(new Date(2024, 3, 2), scheduledDatesHelper.FORMAT7),
    }),
  },
  app: { view: () => undefined, router: { bind: () => () => {} } as never },
  moduleService: { bind: () => () => {} },
  user: { canWrite: true, customData: {}, getUserPrivateData: () => null },
  nativeShell: { device: readDevice(navigator.userAgent) },
});

const file = (name: string) => ({ name });

export const photograph = (_id: string, width = 120, height = 90): ListedDocument => ({
  _id,
  images: [file(`${_id}.jpg`)],
  thumbnailSize: { width, height },
});

export const clips: ListedDocument[] = [
  { _id: 'playable', docType: 'file_video', images: [file('knee.mp4')] },
  { _id: 'converting', docType: 'file_video', images: [file('walk.mov')], videoProcessing: true },
  { _id: 'failed', docType: 'file_video', images: [file('cough.mp4')], videoUploadFailed: true },
  { _id: 'deleted', docType: 'file_video', images: [file('old.mp4')] },
];

export const files: ListedDocument[] = [
  {
    _id: 'contract',
    docType: 'file_pdf',
    images: [file('Consent to treatment.pdf')],
    docPdfData: { waitingSign: true, forPatient: true },
  },
  { _id: 'letter', docType: 'file_doc', images: [file('Letter of the hospital in Sofia.docx'), file('Annex.docx')] },
];

/** Returns pictures of different shapes, as people take them. */
export const photographs = (count: number): ListedDocument[] =>
  Array.from({ length: count }, (_, index) => {
    // As 7 % 4 is 3, the index walks backwards through the shapes: 0, 3, 2, 1, then again from 0.
    // Neighbours therefore differ in shape.
    const [width, height] = (
      [
        [160, 120],
        [120, 160],
        [160, 90],
        [120, 120],
      ] as const
    )[(index * 7) % 4]!;
    return photograph(`photo${index}`, width, height);
  });
