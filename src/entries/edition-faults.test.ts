// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { config } from '../config';
import type { DoctorRecord, Share } from '../doctors';
import { adjustNomenclature, getLanguageText, nomenclature } from '../localization';
import { appointmentCard } from '../messages/appointments/appointment-card';
import { PrescriptionActions } from '../messages/cards/card-actions/prescription-actions';
import { partsOf } from '../messages/cards/card-kind';
import { vemoraThread } from '../messages/cards/edition-template';
import MessageBubble from '../messages/cards/MessageBubble.vue';
import { MessagesViewModel } from '../messages/list/messages-view-model';
import type { PreparedMessage } from '../messages/model/prepared-message';
import type { ThreadRecord } from '../messages/model/thread-record';
import { EnterVoucherViewModel } from '../payments/vouchers/enter-voucher-view-model';
import { getInitialsFromName } from '../profile';
import { ProfileEditViewModel } from '../profile/edit/profile-edit-view-model';
import { createProfileNames } from '../profile/profile-names';
import { nameRules } from '../profile/rules/names';
import { valueConverter } from '../profile/rules/value-converter';
import { WeightHeightService } from '../profile/weight-height/weight-height-service';
import { entityNames } from '../records/core/names-for-scripts';
import { fakeServices } from '../shell/fake-services';
import { startPage } from '../signin';
import { getInitialView } from '../signin/start/first-view';
import { LoginViews } from '../signin/views/login-views';

/**
 * Takes the place of the global `reportError`, where the faults caught by the application are
 * expected to arrive.
 */
const reportError = vi.fn();

/** Stands for an error in a clinic's script. */
const fault = (): never => {
  // Because it returns `never`, this function fits wherever a clinic may supply one, whatever
  // result is expected there.
  throw new Error('a typing error');
};

/**
 * Both functions are members of objects that the modules share. Rows of the table below overwrite
 * them, so the originals are kept here and put back after each test.
 */
const ownInitials = nameRules.getInitialsFromName;
const ownTemplate = vemoraThread.getCustomTemplate;

beforeEach(() => {
  reportError.mockClear();
  // Has to be repeated before each test, because `unstubAllGlobals` removes it after each.
  vi.stubGlobal('reportError', reportError);
});
afterEach(() => {
  vi.unstubAllGlobals();
  nameRules.getInitialsFromName = ownInitials;
  vemoraThread.getCustomTemplate = ownTemplate;
});

/**
 * Replaces the whole `VemoraPatientApp`, so an edition in these tests has no settings besides the
 * given `UIConfig`.
 */
const uiConfig = (UIConfig: object) => vi.stubGlobal('VemoraPatientApp', { UIConfig });

function drawAppointment(appointmentsUIConfig: object) {
  uiConfig({ appointmentsUIConfig });
  // The appointment lies one minute ahead, so that it isn't treated as past.
  const appointment = { aptId: 'a', od_id: 'one', aptDate: new Date(Date.now() + 60_000).toISOString() };
  const services = fakeServices({ priceService: { formatPrice: String }, user: { customData: {} } });
  const share = { ordavioAppointments: [appointment] } as Share;
  const { aptActions, callBtnVisible, dangerText } = appointmentCard(appointment, share, {} as DoctorRecord, services);
  // Reduces the card to what the rows compare. Buttons are identified by their text.
  return { buttons: aptActions?.map(({ text }) => text), callBtnVisible, dangerText };
}

function drawPrescription() {
  // The first button has a condition that throws, the second has none. Only `Collect it` is
  // expected to remain, so a button whose condition fails is left out and its neighbour stays.
  const prescriptionActions = [{ text: 'Taxi', hidden: fault }, { text: 'Collect it' }];
  uiConfig({ conclusionsUIConfig: { prescriptionsUIConfig: { prescriptionActions } } });
  const card = { originalMessage: { conclusion: { prescription: {} } } } as unknown as PreparedMessage;
  // `onCard` returns nothing of use here. It writes the buttons onto the card, from which they are
  // read.
  new PrescriptionActions({}).onCard(card);
  return card.prescriptionActions?.map(({ text }) => text);
}

function drawConversations() {
  const list = new MessagesViewModel(
    fakeServices({
      activeProfileService: { hasFamilyMembers: () => false, isFamilyKnown: () => true },
      page: { isNativeShell: false },
      user: { getFeatureFlag: async () => undefined },
      verifiedDoctorService: { getCurrentCountry: () => 'bg', events: { bind: () => () => {} } as never },
    }),
  );
  // Replaced on the instance before the threads are loaded, so that preparing the one row fails.
  // The row must still be counted.
  list.prepareThreadModel = fault;
  list.loadThreads([{ threadKey: 's1', originalShare: {} }] as ThreadRecord[]);
  return list.threadModels.length;
}

function openProfileForm(name: string) {
  const profileNames = createProfileNames();
  // Makes one of the clinic's functions fail. This happens before the form is created, because the
  // form may call some of them while it is being built.
  Object.assign(profileNames.specific, { [name]: fault });
  const services = fakeServices({
    profileNames,
    profileService: { getDefaultCountryCode: () => '+359' },
    user: { getFeatureFlag: async () => undefined },
    weightHeightService: new WeightHeightService(valueConverter),
  });
  const form = new ProfileEditViewModel(services, { _id: 'p', lastName: 'Jensen', eyeColor: 'Green' });
  const eyes = form.getPropertyValuePairs().find(({ propertyName }) => propertyName === 'eyeColor');
  // One value from each part of the form: a plain field, a list of choices, and a row of the pairs
  // shown. A fault in one function must leave all three intact.
  return [form.lastName, form.bloodTypes.length, eyes?.value];
}

function showCondition() {
  const shown: unknown[] = [];
  const names = entityNames({} as never, (_module, record) => void shown.push(record));
  // The spread keeps `showEntity` and replaces the two functions that an edition may supply.
  const module = { ...names, prepareActiveEntity: fault, prepareOldEntity: fault };
  // One active and one inactive record, so that both faulty functions can have their turn. Both
  // records must reach the callback, which makes two.
  module.showEntity({ isActive: true });
  module.showEntity({ isActive: false });
  return shown.length;
}

function adjustCodes() {
  // `nomenclature` is shared by the whole module graph. The list is kept here and put back before
  // returning, so that other tests find it unchanged.
  const countries = nomenclature.locationCountry;
  adjustNomenclature({ extendNomenclature: fault, customizeNomenclature: fault });
  const offered = nomenclature.locationCountry.map(({ value }) => value);
  nomenclature.locationCountry = countries;
  return offered;
}

function offerVoucher() {
  // Gives a text where the application expects a function, and keeps the other settings of
  // `clientConfig`.
  vi.stubGlobal('clientConfig', { ...config.clientConfig, voucherHelpLink: 'https://rosenhof.example/vouchers' });
  return new EnterVoucherViewModel(fakeServices({})).learnMoreVisible;
}

function beginSignIn() {
  // Neither an app request nor a setup of `mfaController` asks for another view, so after the
  // fault the normal first view is what remains.
  const specificService = { getCustomInitialView: fault };
  const mfaController = { setup: {} };
  return getInitialView({ appRequests: { getAppRequest: () => undefined }, mfaController, specificService } as never);
}

/**
 * What `openProfileForm` returns when nothing is lost: the last name, nine blood types and the
 * colour of the eyes. The four rows for the form share it.
 */
const form = ['Jensen', 9, 'Green'];

// Each row has the place of the fault, a function that provokes it, and what must be left of the
// result.
test.each<[string, () => unknown, unknown]>([
  [
    'the condition of a button of appointments',
    () => drawAppointment({ aptCardActions: [{ text: 'Taxi', hidden: fault }, { text: 'The way to us' }] }),
    { buttons: ['The way to us'], callBtnVisible: true, dangerText: '' },
  ],
  [
    'the condition of a warning in appointments',
    () => drawAppointment({ aptDangerTextConfig: { text: 'Bring your card', hidden: fault } }),
    { buttons: [], callBtnVisible: true, dangerText: '' },
  ],
  ['the condition of a button of prescriptions', drawPrescription, ['Collect it']],
  [
    'the choice of a card',
    () => {
      // Overwritten inside the function, not while the table is built, so that the other rows keep
      // the original.
      vemoraThread.getCustomTemplate = fault;
      return partsOf({ originalMessage: {} } as PreparedMessage, []).component;
    },
    MessageBubble,
  ],
  ['the rows of the conversations', drawConversations, 1],
  [
    'the letters of a person',
    () => {
      // With the clinic's rule failing, the first letters of both names are used: Ann Lee gives
      // `AL`.
      nameRules.getInitialsFromName = fault;
      return getInitialsFromName('Ann', 'Lee');
    },
    'AL',
  ],
  ...['initializeBase', 'initializeEdit', 'initializeEditAfter', 'getPropertyValues'].map(
    (name): [string, () => unknown, unknown] => [`${name} of the profile’s form`, () => openProfileForm(name), form],
  ),
  ['what a condition shows in addition', showCondition, 2],
  ['the code lists', adjustCodes, ['bg', 'gb']],
  ['the name of an app, which is no text', () => getLanguageText({ en: 'Mole diary' } as never), ''],
  ['a link to the clinic’s site, which is no function', offerVoucher, false],
  ['the first view of the sign-in page', beginSignIn, LoginViews.loginMain],
])('a fault of a clinic’s script in %s costs only that, and is reported', (_place, draw, rest) => {
  expect(draw()).toEqual(rest);
  expect(reportError).toHaveBeenCalled();
});

test('a clinic’s functions before the sign-in that never answer cost only themselves', async () => {
  vi.useFakeTimers();
  // Neither resolves nor rejects, so catching errors can't help against it. Only a limit on the
  // waiting time can.
  const never = () => new Promise<never>(() => {});
  const openFirst = vi.fn();
  const start = startPage(
    {
      app: { begin() {} },
      appRequests: { getAppRequest: () => undefined },
      loginService: { async initProviders() {} },
      mfaController: { setup: {} },
      navigation: { openFirst, registerViews() {} },
      page: { isNativeShell: false },
      reports: { trackLoginEvent() {} },
      specificService: { beforeLoginStart: never, getCustomInitialView() {}, init: never },
      visitor: { setResetAccountId() {} },
    } as never,
    document.body,
  );
  // The asynchronous variant also runs promise callbacks between the timers. That is needed here,
  // because a second wait may begin only when the first one has been given up.
  await vi.advanceTimersByTimeAsync(10_000);
  // Would hang if one of the clinic's functions were still awaited after ten seconds.
  await start;
  expect(openFirst).toHaveBeenCalledWith(LoginViews.loginMain);
  vi.useRealTimers();
});
