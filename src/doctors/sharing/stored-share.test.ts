/*
 * Tests that the sharing choice on the screen agrees with the stored one, even if the request that
 * changes it fails. `open` sets up real share and doctor services over a fake server with one
 * record, and opens one of two screens. A function from `failures` then breaks the request or the
 * line, before the test sets a new choice on the view model. The choice is checked shortly after
 * the request, and again when the line is back.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { installTexts } from '../../localization';
import { homeTable } from '../../localization/texts/tables';
import { fakeServices } from '../../shell/fake-services';
import { RequestError } from '../../shell/requests/request-error';
import { FakeStorage } from '../../shell/storage/fake-storage';
import { LastItemCache } from '../../shell/storage/last-item-cache';
import { DoctorService } from '../doctor-service';
import { DoctorsBindingService } from '../doctors-binding-service';
import { DataVisibility, type Share, type StoredShare } from '../model/share';
import { ShareService } from '../share-service';
import type { SharingChoices } from './share-component';

beforeEach(() => {
  installTexts(homeTable('en'));
  // The stored record is dated one day before this moment, so a change stamped by `updateOne` is
  // newer than the loaded record.
  vi.useFakeTimers({ now: new Date('2026-12-10T10:00:00Z') });
  return () => vi.useRealTimers();
});

/**
 * These constants fill the stored record. Where one is the new choice, the test reads only its
 * `dataVisibilityType`.
 */
const PERIOD = { dataVisibilityType: DataVisibility.Period, startDate: '2026-12-01T00:00:00.000Z', endDate: null };
const ALL = { dataVisibilityType: DataVisibility.All, startDate: null, endDate: null };
const NONE = { ...ALL, dataVisibilityType: DataVisibility.None };

/** Makes a stored connection, and opens the screen that shows what its doctor can see. `before` has the choice that is
 *  stored at the start. */
async function open(screen: 'doctor' | 'case', before: object) {
  // `updateOne` replaces this object, so the functions below read the variable at each call.
  let stored = {
    _id: 's1',
    profileVisible: true,
    dateUpdated: '2026-12-09T10:00:00.000Z',
    associatedDoctor: { status: 2, ...(screen === 'doctor' && { doctorId: 'anna' }) },
    isVemoraRequest: screen === 'case',
    ...before,
  } as StoredShare;
  // This is an object so that a failure can still cut the line after `open` has returned.
  const line = { isDown: false };
  const answer = async () => {
    if (line.isDown) throw new RequestError('offline', 0);
    return { ...stored };
  };
  // Stores first and answers second. With the line down, the change is therefore kept although the
  // caller gets an error. `mockRejectedValueOnce` skips this function, so nothing is stored then.
  const updateOne = vi.fn(async (_id: string, fields: Partial<Share>) => {
    stored = { ...stored, ...fields, dateUpdated: new Date().toISOString() };
    return answer();
  });
  const shown: object[] = [];
  const showMessage = vi.fn(async () => {});
  const rules = { IsVoucherAccepted: () => false, setPrepaymentDef() {}, setSubscriptionDef() {} };
  const services = fakeServices({
    activeProfileService: { getId: () => null, hasFamilyMembers: () => false },
    appState: { bind: () => () => {} },
    dialogs: { showMessage },
    loadingTool: { guardSlowSave: (work) => work },
    page: { isNativeShell: false },
    prepaymentDefinition: rules,
    reports: { trackError() {} },
    server: { share: { getAll: async () => [await answer()], getOne: answer, updateOne } } as never,
    storageService: new FakeStorage(),
    subscriptionDefinition: rules,
    user: { id: 'martha', customData: {}, dates: {} },
    viewService: { navigateToView: ((_view: object, viewModel: object) => shown.push(viewModel)) as never },
    voucherService: rules,
  });
  services.shareList = new LastItemCache(services, 'shares', 'share');
  services.shareService = new ShareService(services);
  services.doctorService = new DoctorService(services);
  const binding = new DoctorsBindingService(services);
  // This needs a working line, so a failure can be prepared only after `open`.
  const [share] = await services.shareService.getShares();
  const doctor = services.doctorService.prepareDoctorDetails(share!)!;
  // Both calls lead to `navigateToView`, which adds the view model to `shown`. The last entry
  // belongs to the screen that was just opened.
  const show = () => {
    if (screen === 'doctor') binding.openDoctor(doctor);
    else binding.showDoctor(doctor);
    return shown.at(-1) as SharingChoices & { set(field: string, value: unknown): void };
  };
  return { line, now: () => stored, show, showMessage, updateOne, viewModel: show() };
}

const choiceOn = ({ selectedVisbilityOption }: SharingChoices) => selectedVisbilityOption?.id;

/** Ways in which the request that stores the new choice can fail. Each function prepares one of them, and `nothing`
 *  lets the request succeed. */
const failures = {
  nothing: () => {},
  'a refusal': ({ updateOne }) => updateOne.mockRejectedValueOnce(new RequestError('No', 400)),
  'it is lost': ({ updateOne }) => updateOne.mockRejectedValueOnce(new RequestError('offline', 0)),
  'its answer is lost': ({ updateOne }) => {
    // Runs the normal implementation before it throws, so the server has the new choice while the
    // caller sees only a 504.
    const store = updateOne.getMockImplementation()!;
    updateOne.mockImplementationOnce(async (id, fields) => {
      await store(id, fields);
      throw new RequestError('gateway', 504);
    });
  },
  'it is lost with the line': (opened) => {
    // The rejection keeps the change from being stored, and the cut line makes later reads fail
    // too, so the client can't find out what the server has.
    opened.line.isDown = true;
    opened.updateOne.mockRejectedValueOnce(new RequestError('offline', 0));
  },
  'the line breaks before the answer': ({ line }) => {
    line.isDown = true;
  },
} satisfies Record<string, (opened: Awaited<ReturnType<typeof open>>) => void>;

/** Stored choice, new choice, failure, choice shown after the request, choice shown when online again. */
const cases: [object, object, keyof typeof failures, DataVisibility, DataVisibility][] = [
  [NONE, ALL, 'nothing', DataVisibility.All, DataVisibility.All],
  [NONE, ALL, 'a refusal', DataVisibility.None, DataVisibility.None],
  [NONE, ALL, 'it is lost', DataVisibility.None, DataVisibility.None],
  [NONE, ALL, 'its answer is lost', DataVisibility.All, DataVisibility.All],
  [NONE, ALL, 'it is lost with the line', DataVisibility.All, DataVisibility.None],
  [NONE, ALL, 'the line breaks before the answer', DataVisibility.All, DataVisibility.All],
  [ALL, NONE, 'it is lost with the line', DataVisibility.All, DataVisibility.All],
  [ALL, NONE, 'the line breaks before the answer', DataVisibility.All, DataVisibility.None],
  [PERIOD, NONE, 'it is lost with the line', DataVisibility.Period, DataVisibility.Period],
];

// Runs each of the nine rows on both screens, which makes 18 tests.
test.each(cases.flatMap((row) => (['doctor', 'case'] as const).map((screen) => [screen, ...row] as const)))(
  '%s: from %j to %j, %s',
  async (screen, before, chosen, failure, shownAtOnce, shownAtLast) => {
    const opened = await open(screen, before);
    const { line, now, show, viewModel } = opened;
    failures[failure](opened);
    const wanted = (chosen as Share).dataVisibilityType;
    viewModel.set(
      'selectedVisbilityOption',
      viewModel.visibilityOptions.find(({ id }) => id === wanted),
    );
    await vi.advanceTimersByTimeAsync(10);
    // While the line is down, the wider of the two choices is expected: from None to All and from
    // All to None, the screen shows All in both cases, because the doctor may still see that much.
    expect(choiceOn(viewModel)).toBe(shownAtOnce);
    line.isDown = false;
    await vi.advanceTimersByTimeAsync(4000);
    expect(choiceOn(viewModel)).toBe(shownAtLast);
    expect(now().dataVisibilityType).toBe(shownAtLast);
    // Opens the screen again, because a newly opened one must show the stored choice too, not only
    // the one that stayed open.
    expect(choiceOn(show())).toBe(shownAtLast);
  },
);
