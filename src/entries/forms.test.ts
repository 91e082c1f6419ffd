import { expect, test, vi } from 'vitest';
import { AddDoctorRequestViewModel } from '../doctors/adding/add-doctor-request-view-model';
import type { DoctorRecord } from '../doctors/model/doctor-record';
import { ProtocolPagesViewModel } from '../doctors/protocols/pages/protocol-pages-view-model';
import type { PdfViewers } from '../documents/pdf/frame-contract';
import { PdfViewerViewModel } from '../documents/pdf/pdf-viewer-view-model';
import { LabTestViewModel } from '../profile/labs/test/lab-test-view-model';
import { FeedbackViewModel } from '../shell/account/feedback/feedback-view-model';
import { fakeServices } from '../shell/fake-services';
import { heldBy, waysOut } from '../shell/navigation/opened-form';
import type { ViewCallbacks } from '../shell/navigation/view-service';

const services = fakeServices({
  app: { hideLoading() {}, showLoading() {} },
  loadingTool: { guardSlowSave: (work) => work },
  page: { isNativeShell: false },
  user: { canWrite: true },
  viewService: { getCurrentViewModel: () => undefined },
});

/** The frame's part of a PDF. */
class Viewer {
  static hasEntries = false;
  readonly init = async () => {};

  get hasEntries() {
    return Viewer.hasEntries;
  }
}

function pdf() {
  vi.stubGlobal('history', { length: 1 });
  const viewModel = new PdfViewerViewModel(services, { images: [] } as never, 'fill');
  void viewModel.onFrameLoaded({ fill: Viewer } as unknown as PdfViewers);
  const enter = () => {
    Viewer.hasEntries = true;
  };
  return { viewModel, enter };
}

const labTest = (isNew: boolean) =>
  new LabTestViewModel(services, { name: 'Ferritin', itemValue: '', units: '' } as never, {
    isNew,
    save: async () => {},
  });

/** Whatever the patient has entered, and how. */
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
  ['a new lab value', () => entered(labTest(true), (form) => (form.itemValue = '31'))],
  ['a stored lab value', () => entered(labTest(false), (form) => (form.itemValue = '31'))],
];

function entered<Form extends ViewCallbacks>(viewModel: Form, enter: (form: Form) => unknown) {
  return { viewModel, enter: () => enter(viewModel) };
}

test.each(forms)('%s holds the patient on every way out, and nobody who entered nothing', (_what, open) => {
  const { enter, viewModel } = open();
  expect(heldBy(viewModel)).toEqual([]);
  enter();
  expect(heldBy(viewModel)).toEqual(waysOut);
});
