/*
 * Drives the screen for adding a lab result through its search and its scan, with fake timers and
 * fake services. `open` builds the screen and returns it together with what the fakes record:
 * searches started, questions asked, images saved and views opened. A test prepares replies or
 * changes `state.inFront` before it acts, because the fakes read both at the moment of the call.
 * Searches stay unanswered until the test answers them.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../../localization';
import { homeTable } from '../../../localization/texts/tables';
import { fakeServices } from '../../../shell/fake-services';
import type { LabCatalogItem, LabSheetScan } from '../../model/lab-results';
import type { LabResultsService } from '../lab-results-service';
import { ScannedPanelViewModel } from '../panel/scanned-panel-view-model';
import { AddLabResultViewModel } from './add-lab-result-view-model';

beforeEach(() => {
  // The tests compare questions with English text, so the shared `texts` object is filled in place
  // before each one.
  Object.assign(texts, homeTable('en'), { _language: 'en' });
  vi.useFakeTimers();
});
afterEach(() => void vi.useRealTimers());

const found = (name: string): LabCatalogItem => ({
  id: 1,
  _id: '1',
  loinc: { id: name, component: name, longName: name },
});

/**
 * A request as the fake received it. The test decides when it is answered, and whether it is.
 */
interface Search {
  value: string;
  show(items: LabCatalogItem[]): void;
  fail(): void;
}

/**
 * `scans` holds the outcome of each attempt in order. `undefined`, or no entry left, rejects:
 * `[undefined, sheet]` fails once and then succeeds.
 */
async function open(scans: (LabSheetScan | undefined)[] = [], pickedFile = '') {
  const searches: Search[] = [];
  const asked: string[] = [];
  const answers: boolean[] = [];
  const ask = async (question: string) => {
    asked.push(question);
    // A question without a prepared reply is answered with no.
    return answers.shift() ?? false;
  };
  const saveNewImages = vi.fn(async () => []);
  const navigateToView = vi.fn();
  const state = { inFront: undefined as object | undefined };
  const services = fakeServices({
    autoCompleteService: {
      // Cancelling reports a failure to the latest search, so the screen has to tell a cancelled
      // search from one without matches.
      abort: () => searches.at(-1)?.fail(),
      getSearchOptions: (value) => ({ value }),
      performRequest: (async ({ value }: { value: string }, _kind: string, show: Search['show'], fail: () => void) => {
        searches.push({ value, show, fail });
      }) as never,
    },
    dialogs: {
      checkForOffline: () => false,
      showConfirm: ask,
      showConfirmWithOptions: ({ title = '' }) => ask(title),
    },
    featureParts: { ready: async () => {} },
    imageService: { saveNewImages },
    labCatalogue: { fetchFavoritePanels: async () => [found('favourite')] },
    user: { customData: {} },
    viewService: { leave: () => true, navigateToView, getCurrentViewModel: () => state.inFront },
  });
  const labs = { pickedFile, scanDocument: async () => scans.shift() ?? Promise.reject('500') } as LabResultsService;
  const screen = new AddLabResultViewModel(services, labs);
  // A scanned panel opens only while the screen is in front, so the fake must name it as the
  // current view.
  state.inFront = screen;
  await vi.advanceTimersByTimeAsync(0);
  const names = () => screen.items.map(({ loinc }) => loinc.component);
  return { answers, asked, names, navigateToView, saveNewImages, screen, searches, state };
}

test('a search begins with three letters, once nobody types on, and only the latest counts', async () => {
  const { names, screen, searches } = await open();
  // "gl" is too short, and "glu" is replaced by "gluc" before its 300 ms are over.
  for (const text of ['gl', 'glu', 'gluc']) screen.onNameChange(text);
  await vi.advanceTimersByTimeAsync(299);
  expect([searches.length, screen.isLoadingSuggestions]).toEqual([0, true]);
  await vi.advanceTimersByTimeAsync(1);
  screen.onNameChange('glucose');
  await vi.advanceTimersByTimeAsync(300);
  expect(searches.map(({ value }) => value)).toEqual(['gluc', 'glucose']);
  // The second search has cancelled the first one and is still running. So it isn't known yet whether nothing matches.
  expect([screen.isNoMatchingResult, screen.isLoadingSuggestions]).toEqual([false, true]);
  searches[1]!.show([found('Glucose')]);
  expect([names(), screen.isLoadingSuggestions]).toEqual([['Glucose'], false]);
  // Below three letters the favourites return at once, without the 300 ms wait.
  screen.onNameChange('gl');
  await vi.advanceTimersByTimeAsync(0);
  expect(names()).toEqual(['favourite']);
});

const sheet = { name: 'Sheet', values: [{ name: 'pH', value: '6' }] };
const RETRY = 'Scanning failed';
const PICTURE = /^Do you want to save the lab results as an image/;

// The columns are the scan outcomes, the chosen file, the user's replies, the expected questions
// and what opens or is saved. An unreadable picture asks twice, first about another try and then
// about saving it as an image; an unreadable PDF asks only the first.
test.each<[string, (typeof sheet | undefined)[], string, boolean[], unknown[], 'a panel' | 'a picture' | 'nothing']>([
  ['read at once', [sheet], 'a.pdf', [], [], 'a panel'],
  ['read the second time', [undefined, sheet], 'a.pdf', [true], [RETRY], 'a panel'],
  ['a PDF that nobody can read', [], 'a.pdf', [true], [RETRY], 'nothing'],
  ['a picture that nobody can read', [], 'a.png', [true, true], [RETRY, expect.stringMatching(PICTURE)], 'a picture'],
  ['a picture, not tried again', [], 'a.jpg', [false, false], [RETRY, expect.stringMatching(PICTURE)], 'nothing'],
])('a lab sheet: %s', async (_case, scans, file, replies, questions, outcome) => {
  const { answers, asked, navigateToView, saveNewImages, screen } = await open(scans, file);
  answers.push(...replies);
  await screen.scan();
  expect(asked).toEqual(questions);
  expect(saveNewImages).toHaveBeenCalledTimes(outcome === 'a picture' ? 1 : 0);
  const opened = navigateToView.mock.calls.map(([, panel]) => panel instanceof ScannedPanelViewModel);
  expect(opened).toEqual(outcome === 'a panel' ? [true] : []);
});

test('a sheet that was read while something lay over the screen opens at the way back, once', async () => {
  const { navigateToView, screen, state } = await open([sheet], 'a.pdf');
  state.inFront = {};
  await screen.scan();
  expect(navigateToView).not.toHaveBeenCalled();
  state.inFront = screen;
  // The second call stands for the return from the opened panel, which must not open it again.
  for (const _return of ['to the screen', 'from the panel']) screen.onViewShown();
  expect(navigateToView).toHaveBeenCalledExactlyOnceWith(expect.anything(), expect.any(ScannedPanelViewModel));
});
