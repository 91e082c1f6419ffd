/*
 * Runs the laboratory search and the panel entry together on the service's own lists, with the
 * request, the navigation and the views replaced by fakes. `search` builds one set of services and
 * returns `open`, which creates a loaded view model, along with the fakes to inspect. The last
 * test needs none of this and uses a panel made by hand.
 */
import { expect, test, vi } from 'vitest';
import { commonLabTests } from '../../../../service/checker/lab-lists';
import { fakeServices } from '../../../shell/fake-services';
import { LabPanelViewModel, type PanelResult } from './lab-panel-view-model';
import { LabTestSearchViewModel } from './lab-test-search-view-model';
import { CommonLabTestList, type LabPanel } from './lab-tests';

function search(genderId: 1 | 2 = 2) {
  const postJSON = vi.fn().mockResolvedValue(commonLabTests());
  const opened: LabPanelViewModel[] = [];
  const goBack = vi.fn();
  // `onViewBound` returns nothing, so the promise given to `showLoading` is kept here for `open`
  // to wait for.
  const loads: Promise<unknown>[] = [];
  const services = fakeServices({
    autoCompleteService: { abort() {} },
    commonLabTests: new CommonLabTestList({ requests: { postJSON } } as never),
    navigation: { goBack, navigate() {} },
    viewService: {
      navigateToView: ((_view: object, panel: LabPanelViewModel) => opened.push(panel)) as never,
      showLoading: (_view, work) => void loads.push(work),
    },
  });
  // Each call creates a new view model, but they share one `CommonLabTestList`, as views do while
  // the page is open.
  const open = async () => {
    const viewModel = new LabTestSearchViewModel(services, { genderId });
    viewModel.onViewBound();
    await Promise.all(loads);
    return viewModel;
  };
  return { goBack, open, opened, postJSON };
}

test.each([
  [1, 'M'],
  [2, 'F'],
] as const)('the common tests are asked for once: %i is %s', async (genderId, gender) => {
  const { open, postJSON } = search(genderId);
  await open();
  // The second view model must get its panels from the lists that the first one has loaded.
  const { panels } = await open();
  expect(postJSON).toHaveBeenCalledExactlyOnceWith('commonLabTests', { lang: 'en', gender });
  expect(panels.find(({ name }) => (name as { en: string }).en === 'Iron status')!.tests).toHaveLength(3);
});

test('of a panel only what is out of range counts for the interview; both steps back are taken at once', async () => {
  const { goBack, open, opened } = search();
  const viewModel = await open();
  // Choosing a panel doesn't set `chosen` yet. It opens the panel's view model, which lands in
  // `opened`, and `onAddPanel` then delivers the result.
  viewModel.choose(viewModel.panels.find(({ tests }) => tests.length === 3)!);
  const [panel] = opened;
  // One of three tests leaves the range: option 1 is above 0 and so counts as high, and the other
  // two stay at 0.
  panel!.onTestResultChange(panel!.panelTests[0]!, 1);
  panel!.onAddPanel();
  const { inRange, outOfRange, values } = viewModel.chosen as PanelResult;
  expect([inRange.length, outOfRange, values]).toMatchObject([
    2,
    [{ resultText: { en: 'High' }, css: { isHigh: true, isLow: false, isNormal: false } }],
    [{ loinc: panel!.panelTests[0]!.test.loinc, value: 1 }],
  ]);
  // One step leaves the panel and the other the search, in a single call.
  expect(goBack).toHaveBeenCalledExactlyOnceWith(2);
});

test('a panel that is in range has nothing for the interview', () => {
  const test = { name: 'Iron', loinc: '1', options: [{ optionId: 0, name: 'In range' }] };
  const panel: LabPanel = { name: 'Iron status', tests: [test] };
  const add = vi.fn();
  // Nothing is changed before adding, so the test still has its starting option 0.
  new LabPanelViewModel(panel, add).onAddPanel();
  expect(add.mock.lastCall![0]).toMatchObject({ inRange: [{ resultText: 'In range' }], outOfRange: [], values: [] });
});
