// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import { homeTable } from '../../localization/texts/tables';
import { fakeServices } from '../../shell/fake-services';
import { ObservableObject } from '../../toolkit';
import { VideoPlayer } from './video-player';

/**
 * The factory of `vi.mock` is moved above the imports, so what it uses must be created by
 * `vi.hoisted`. `handlers` keeps the latest handler of each event, and `sources` the loaded
 * addresses in order.
 */
const hls = vi.hoisted(() => ({
  handlers: {} as Record<string, (event: string, data: object) => void>,
  sources: [] as string[],
}));

vi.mock('hls.js/light', () => ({
  default: class {
    static Events = { ERROR: 'hlsError', MANIFEST_PARSED: 'hlsManifestParsed' };
    static isSupported = () => true;
    on = (event: string, handler: () => void) => {
      hls.handlers[event] = handler;
    };
    loadSource = (address: string) => hls.sources.push(address);
    attachMedia() {}
    destroy() {}
  },
}));

/**
 * A real observable, so that the `bind` of a player and the `trigger` of a test meet.
 */
class ModuleEvents extends ObservableObject<{ onNavigateBackViewEvent: { oldView: string } }> {}
const moduleService = new ModuleEvents();
const showMessage = vi.fn();
const services = fakeServices({
  dialogs: { showMessage },
  moduleService: moduleService as object,
  site: { apiRoot: '/api/v1/' },
  user: { id: 'u1', getUserPrivateKey: () => 'a/b' },
  viewService: { getCurrentViewElementId: () => '#view' },
});

beforeEach(() => {
  Object.assign(texts, homeTable('en'));
  document.body.innerHTML =
    '<video id="of-a-call"></video><div id="view"><i class="video-container-c1"></i><i class="video-container-c2"></i></div>';
  // Emptied in place, because the mocked library holds this same array.
  hls.sources.length = 0;
});
afterEach(() => {
  // The running player is kept in a module variable that outlives a test. Going back stops it and
  // ends its listening.
  moduleService.trigger('onNavigateBackViewEvent', { oldView: '#view' });
  showMessage.mockClear();
});

const players = () => [...document.querySelectorAll('#view video')].map((video) => video.parentElement!.className);
/**
 * `play` loads the library asynchronously, so an address appears only some time after the call.
 * The error handler is set before that, so it is ready too.
 */
const started = (count = 1) => vi.waitFor(() => expect(hls.sources).toHaveLength(count));

test('one clip plays at a time, until its view is left; the pictures of a call stay', async () => {
  void new VideoPlayer(services).play({ _id: 'c1' });
  await started();
  // The slash in the key 'a/b' must be escaped, or it would split the path.
  expect(hls.sources).toEqual(['/api/v1/videoClipFile/u1/c1/a%2Fb/']);
  void new VideoPlayer(services, 'other').play({ _id: 'c2' });
  // Checked without waiting: `play` removes the old video and adds the new one before its first
  // `await`.
  expect(players()).toEqual(['video-container-c2']);
  await started(2);
  expect(hls.sources[1]).toBe('/api/v1/videoClipFile/u1/c2/other/');
  moduleService.trigger('onNavigateBackViewEvent', { oldView: '#other' });
  expect(players()).toHaveLength(1);
  moduleService.trigger('onNavigateBackViewEvent', { oldView: '#view' });
  expect(players()).toEqual([]);
  expect(document.querySelector('#of-a-call')).not.toBeNull();
});

test.each([
  ['no connection', { details: 'manifestLoadError', response: { code: 0 } }, 'offlineModeMessage'],
  ['a deleted clip', { details: 'manifestLoadError', response: { code: 404 } }, 'videoDeletedLabel'],
  ['a broken clip', { details: 'fragParsingError' }, 'generalError'],
  ['a stall', { details: 'bufferStalledError' }, undefined],
] as const)('%s ends it', async (_what, data, text) => {
  void new VideoPlayer(services).play({ _id: 'c1' });
  await started();
  hls.handlers.hlsError!('hlsError', data);
  expect(players()).toEqual([]);
  // A stall also calls `showMessage` once, but with `undefined`, hence the nested array in all
  // four cases.
  expect(showMessage.mock.calls).toEqual([[text && texts[text]]]);
});
