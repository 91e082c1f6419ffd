/*
 * Checks for a range of forms that a patient can't leave one by accident after entering something.
 * Each entry of `forms` creates a view model with fake services and supplies an `enter` function
 * that changes it as a patient would. The shared test asks `heldBy` before and after that change:
 * at first no way out may be held, afterwards all of `waysOut` must be. A new form needs only an
 * entry in the list.
 */
import { expect, test, vi } from 'vitest';
import { AddDoctorRequestViewModel } from '../doctors/adding/add-doctor-request-view-model';
import type { DoctorRecord } from '../doctors/model/doctor-record';
import { ProtocolPagesViewModel } from '../doctors/protocols/pages/protocol-pages-view-model';
import type { PdfViewers } from '../documents/pdf/frame-contract';
import { PdfViewerViewModel } from '../documents/pdf/pdf-viewer-view-model';
import { LabTestViewModel } from '../profile/labs/test/lab-test-view-model';
import { ConditionCreatorService } from '../records/conditions/creator/condition-creator-service';
import type { NameSearchViewModel } from '../records/conditions/creator/name-search-view-model';
import { ConditionNoteViewModel } from '../records/conditions/notes/condition-note-view-model';
import { AddVitalViewModel } from '../records/vitals/add/add-vital-view-model';
import { vitals } from '../records/vitals/model/vitals';
import { FeedbackViewModel } from '../shell/account/feedback/feedback-view-model';
import { fakeServices } from '../shell/fake-services';
import { heldBy, waysOut } from '../shell/navigation/opened-form';
import type { ViewCallbacks } from '../shell/navigation/view-service';

const services = fakeServices({
  activeProfileService: { getId: () => null },
  app: { hideLoading() {}, showLoading() {} },
  loadingTool: { guardSlowSave: (work) => work, tellSaved: () => {} },
  page: { isNativeShell: false },
  profileService: { current: {} },
  user: { canWrite: true },
  viewService: { getCurrentViewModel: () => undefined },
});

/** Stands in for the PDF viewer inside the frame. */
class Viewer {
  /**
   * The test hands over the class and has no instance in its hands, so the flag is kept on the
   * class, and the getter of the instance reads it from there.
   */
  static hasEntries = false;
  readonly init = async () => {};

  get hasEntries() {
    return Viewer.hasEntries;
  }
}

function pdf() {
  vi.stubGlobal('history', { length: 1 });
  const viewModel = new PdfViewerViewModel(services, { images: [] } as never, 'fill');
  // Plays the moment at which the frame has loaded. The class is offered under `fill`, the same
  // word that the constructor got above.
  void viewModel.onFrameLoaded({ fill: Viewer } as unknown as PdfViewers);
  const enter = () => {
    Viewer.hasEntries = true;
  };
  return { viewModel, enter };
}

function creator(start: (service: ConditionCreatorService) => void) {
  // Collects the view models in the order in which they are opened, whether through `bindView` or
  // `navigateToView`.
  const opened: object[] = [];
  const open = (_view: object, viewModel: object) => void opened.push(viewModel);
  const viewService = { bindView: open as never, navigateToView: open as never };
  start(new ConditionCreatorService(fakeServices({ viewService }), { entities: [] } as never));
  const [first] = opened as [NameSearchViewModel];
  // Choosing a name opens the second form, which `enter` needs as `opened[1]`. The choice itself
  // doesn't count as an entry yet, since the test first expects nothing to be held.
  first.addSelectedName({ name: 'Asthma' });
  // The severity goes into the second form, but the first one is asked. It must therefore take
  // account of what was entered further on.
  return { viewModel: first, enter: () => Object.assign(opened[1]!, { severity: 5 }) };
}

/**
 * A new and a stored value differ only in `isNew`. Both must hold the patient after a change.
 */
const labTest = (isNew: boolean) =>
  new LabTestViewModel(services, { name: 'Ferritin', itemValue: '', units: '' } as never, {
    isNew,
    save: async () => true,
  });

/** Forms in which a patient can enter something, each with a function that does so. */
const forms: [string, () => { viewModel: ViewCallbacks; enter: () => unknown }][] = [
  ['feedback', () => entered(new FeedbackViewModel(services, 'martha@example.com'), (form) => (form.text = 'Hello'))],
  [
    'a request to a doctor',
    () =>
      entered(new AddDoctorRequestViewModel(services, {} as DoctorRecord), (form) => (form.message = 'Please take me')),
  ],
  [
    'a page of an app',
    () =>
      entered(
        new ProtocolPagesViewModel(
          services,
          () => [],
          () => {},
          { pain: 0 },
          {} as never,
          {},
        ),
        (form) => (form.component.pain = 7),
      ),
  ],
  ['text boxes on a PDF', pdf],
  [
    'a reading',
    () => entered(new AddVitalViewModel(services, vitals.weight, true), (form) => (form.entries[0] = '70')),
  ],
  [
    'a new note',
    () => entered(new ConditionNoteViewModel(services, { save: async () => {} }), (form) => (form.text = 'Worse')),
  ],
  ['a new condition', () => creator((service) => service.start())],
  ['a new symptom', () => creator((service) => service.startSymptom({ _id: 'c1', symptoms: [] } as never))],
  ['a new lab value', () => entered(labTest(true), (form) => (form.itemValue = '31'))],
  ['a stored lab value', () => entered(labTest(false), (form) => (form.itemValue = '31'))],
];

/**
 * Ties `enter` to the type of its view model, so that the compiler checks the field names used in
 * the list.
 */
function entered<Form extends ViewCallbacks>(viewModel: Form, enter: (form: Form) => unknown) {
  return { viewModel, enter: () => enter(viewModel) };
}

test.each(forms)('%s holds the patient on every way out, and nobody who entered nothing', (_what, open) => {
  // The form is created here and not in the list, so nothing is built until its test runs.
  const { enter, viewModel } = open();
  expect(heldBy(viewModel)).toEqual([]);
  enter();
  expect(heldBy(viewModel)).toEqual(waysOut);
});
