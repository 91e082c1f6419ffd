/*
 * Drives an `ImageViewer` through a document of three `.dcm` files and a photo, with fakes for the
 * service and for the surfaces that would draw. The tests open the viewer with `openViewer`, then
 * press tools or change slices, groups and layout. They check the viewer's state, or `shown`,
 * which the fake surfaces fill with the pictures they were asked for. Timers are fake, so a test
 * has to advance them before the result of a pending opening can be seen. Mocks and `shown` are
 * module-wide and are reset before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import { offlineError } from '../../shell/requests/request-error';
import type { ImageSurface } from './image-surface';
import { ImageViewer } from './image-viewer';
import type { OpenSurface } from './open-surface';
import { FileUnreadable, type ServiceFiles } from './service-files';
import { type ViewerAction, viewerTools } from './viewer-tools';

/**
 * The tests count on two groups: 'head' with slices 0 to 2, then the photo, which has no folder.
 */
const files = ['head/1.dcm', 'head/2.dcm', 'head/3.dcm', 'photo.jpg'];

const checkImages = vi.fn<() => Promise<boolean>>();
const shown: string[] = [];
const openSurface = vi.fn<OpenSurface>();

/** Fake surface that draws nothing. `shown` collects the pictures that it was asked for. */
const surfaceOf = (group: { name: string; images: { isDicom: boolean }[] }): ImageSurface => ({
  // Slice 2 of the folder is noted as 'head 2'. Only surfaces of medical pictures get `measure`,
  // as real ones may lack it.
  show: async (index) => void shown.push(`${group.name || 'photo'} ${index}`),
  place() {},
  changeWindow() {},
  invert() {},
  resize() {},
  dispose() {},
  ...(group.images[0]!.isDicom && { measure() {} }),
});

async function openViewer(): Promise<ImageViewer> {
  const record = { _id: 'd1', images: files.map((name, index) => ({ _id: `f${index}`, name })) };
  const viewer = new ImageViewer(record, { checkImages } as unknown as ServiceFiles, undefined, openSurface);
  await draw(viewer);
  return viewer;
}

/** Opens the viewports, as the page does after a change of the layout. */
async function draw({ viewports }: ImageViewer): Promise<void> {
  for (const viewport of viewports) viewport.open({ clientWidth: 400, clientHeight: 400 } as HTMLElement);
  // Advancing by 0 ms lets pending promises settle without reaching a later retry.
  await vi.advanceTimersByTimeAsync(0);
}

const press = (viewer: ImageViewer, action: ViewerAction) =>
  viewer.use(viewerTools.find((tool) => tool.action === action)!);

beforeEach(() => {
  vi.useFakeTimers();
  shown.length = 0;
  // `mockReset` also drops unused one-time results of the previous test, so the default answer
  // must be set again.
  checkImages.mockReset().mockResolvedValue(true);
  openSurface.mockReset().mockImplementation(async (_element, group) => surfaceOf(group));
  Object.assign(texts, {
    imageClientUnavailableMessage: 'unavailable',
    imageClientGroupLoadingMessage: 'not ready',
    viewerUnreadable: 'unreadable',
  });
});
afterEach(() => vi.useRealTimers());

test('a tool stays on until it, or another one, is pressed', async () => {
  const viewer = await openViewer();
  await press(viewer, 'zoom');
  await press(viewer, 'pan');
  expect(viewer.currentAction).toBe('pan');
  await press(viewer, 'pan');
  expect(viewer.currentAction).toBe('');
  await press(viewer, 'zoom');
  await press(viewer, 'invert');
  // Inverting happens once and doesn't stay on, but it still turns off the zoom.
  expect(viewer.currentAction).toBe('');
});

test('slices move once the service has them all, and each press before that says why not', async () => {
  const viewer = await openViewer();
  // The first press gets `false`, the second a rejection, and the third the default `true`, which
  // makes the three calls counted at the end.
  checkImages.mockResolvedValueOnce(false).mockRejectedValueOnce(new Error('offline'));
  for (const _time of [1, 2]) {
    await press(viewer, 'stackScroll');
    expect([viewer.currentAction, viewer.alert]).toEqual(['', 'not ready']);
    // Cleared so that the second round proves that the message is set anew.
    viewer.alert = '';
  }
  await press(viewer, 'stackScroll');
  expect(viewer.currentAction).toBe('stackScroll');
  await viewer.showSlice(viewer.current!, 2);
  expect(shown).toEqual(['head 0', 'head 2']);
  expect(checkImages).toHaveBeenCalledTimes(3);
});

test('what has no use for a photo is turned off with it', async () => {
  const viewer = await openViewer();
  await press(viewer, 'stackScroll');
  viewer.nextImage();
  await vi.advanceTimersByTimeAsync(0);
  // The photo is a single picture, so there are no slices to move through.
  expect(viewer.currentAction).toBe('');
  await press(viewer, 'playClip');
  await press(viewer, 'measureLength');
  expect([viewer.currentAction, viewer.current!.isPlaying]).toEqual(['', false]);
});

test('a new layout keeps what the first viewports show', async () => {
  const viewer = await openViewer();
  viewer.chooseLayout12();
  await draw(viewer);
  viewer.select(viewer.viewports[1]!);
  viewer.nextImage();
  // Each number is the group that a viewport shows. Only the selected second one has moved on,
  // from 0 to 1.
  expect(viewer.imageIndexes).toEqual([0, 1]);
  viewer.chooseLayout22();
  // The two added viewports begin with the first group.
  expect(viewer.imageIndexes).toEqual([0, 1, 0, 0]);
  viewer.chooseLayout11();
  expect(viewer.viewports.map(({ group }) => group.name)).toEqual(['head']);
});

test('a picture that fails is tried once more, then when the user says so', async () => {
  openSurface.mockRejectedValue(offlineError());
  const viewer = await openViewer();
  const viewport = viewer.current!;
  // The first failure isn't reported yet, because another attempt is still to come.
  expect([openSurface.mock.calls.length, viewport.hasFailed]).toEqual([1, false]);
  await vi.advanceTimersByTimeAsync(3000);
  expect([openSurface.mock.calls.length, viewport.hasFailed, viewport.message]).toEqual([2, true, 'unavailable']);
  // The surface must work before `tryAgain`, which opens it anew.
  openSurface.mockImplementation(async (_element, group) => surfaceOf(group));
  viewport.tryAgain();
  await vi.advanceTimersByTimeAsync(0);
  expect([viewport.isWaiting, viewport.message]).toEqual([false, '']);
});

test('a picture that nothing can draw says so at once', async () => {
  openSurface.mockRejectedValue(new FileUnreadable());
  const { current } = await openViewer();
  expect([current!.hasFailed, current!.isUnreadable, current!.message]).toEqual([true, true, 'unreadable']);
  // Far longer than the 3 seconds within which the test above sees its second attempt, so a retry
  // would show up here.
  await vi.advanceTimersByTimeAsync(10_000);
  expect(openSurface).toHaveBeenCalledOnce();
});

test('a slice that nothing here can draw can be saved, and those around it are still shown', async () => {
  openSurface.mockImplementation(async (_element, group) => ({
    ...surfaceOf(group),
    // Only slice 1 fails. The surface itself opens, so the viewport must recover when another
    // slice is chosen.
    show: async (index) => (index === 1 ? Promise.reject(new FileUnreadable()) : undefined),
  }));
  const { current } = await openViewer();
  await current!.showSlice(1);
  expect([current!.isUnreadable, current!.message]).toEqual([true, 'unreadable']);
  await current!.showSlice(2);
  expect(current!.message).toBe('');
});

test('a picture that comes after the user went on is dropped', async () => {
  const viewer = await openViewer();
  let arrive = (_surface: ImageSurface) => {};
  // Holds back only the next opening, that of the photo. Going back to 'head' uses the default
  // surface again.
  openSurface.mockImplementationOnce(() => new Promise((resolve) => (arrive = resolve)));
  viewer.nextImage();
  viewer.previousImage();
  await vi.advanceTimersByTimeAsync(0);
  const late = { ...surfaceOf({ name: 'late', images: [{ isDicom: false }] }), dispose: vi.fn() };
  arrive(late);
  await vi.advanceTimersByTimeAsync(0);
  expect(late.dispose).toHaveBeenCalled();
  // The first entry is from opening the viewer, the second from going back. Had the late surface
  // been used, 'late 0' would follow.
  expect(shown).toEqual(['head 0', 'head 0']);
});

test('a slice that is still on its way doesn’t hold up those of the next group', async () => {
  let arrive = () => {};
  const late = new Promise<void>((resolve) => {
    arrive = resolve;
  });
  // Applies to the first surface only: slice 0 appears at once, any other waits for `late`. It
  // notes nothing in `shown`.
  openSurface.mockImplementationOnce(async (_element, group) => ({
    ...surfaceOf(group),
    show: (index) => (index ? late : Promise.resolve()),
  }));
  const viewport = (await openViewer()).current!;
  const { group } = viewport;
  void viewport.showSlice(1);
  // Showing the same group again opens a second surface, while slice 1 of the first is still
  // pending.
  viewport.showGroup(group);
  await vi.advanceTimersByTimeAsync(0);
  await viewport.showSlice(2);
  // Both entries come from the second surface, so slice 2 didn't wait for `late`.
  expect(shown).toEqual(['head 0', 'head 2']);
  arrive();
  await late;
  // Slice 1 must be asked of the second surface too, although the first has meanwhile delivered
  // its own.
  await viewport.showSlice(1);
  expect(shown.at(-1)).toBe('head 1');
});
