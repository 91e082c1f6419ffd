/*
 * Runs the application together with the script of a clinic and checks that each side finds what
 * it needs of the other. Each test calls `useEdition` before the page opens, as the script must be
 * in place when the application starts; many pass a further script of their own. These scripts are
 * strings that run in the page, where they replace functions, add tabs or make mistakes on
 * purpose. The tests then use the screens as a patient would and read what the scripts noted or
 * what `control` received. Two tests start a `Control` of their own, because they need a certain
 * number of conditions.
 */
import type { Locator, Page } from '@playwright/test';
import { Control } from './support/control';
import { useEdition } from './support/edition';
import { expect, test } from './support/fixtures';
import { turnTab } from './support/tab';

/**
 * The clinic's own tab. The application's own script doesn't put it there, so its appearance also
 * tells a test that the edition's script has done its work.
 */
const tab = (page: Page) => page.locator('#open-clinic');

// Makes a separate test for each section, so a failure names the section in which the application
// started.
for (const section of ['search', 'calendars', 'messages', 'appointments', 'condition', 'profile'])
  test(`an edition's script finds all that it uses when the application starts with "${section}", the first time and again`, async ({
    control,
    openHome,
    page,
  }) => {
    await useEdition(page);
    await openHome(page, { hash: `#tabstrip-${section}` });
    await expect(tab(page)).toBeVisible();
    // The second start can use what the browser kept from the first, so the scripts may arrive in
    // another order or at another speed.
    await page.reload();
    await expect(tab(page)).toBeVisible();
    await expect(page.locator(`#open-${section}`)).toHaveAttribute('aria-current', 'page');
    // Errors in the page are reported to the service. An empty list shows that the script found
    // its names without an error being reported on the way.
    expect(await control.received('trackClientError')).toEqual([]);
  });

/** Script that replaces the action of one vital sign. The others must stay as they are. */
const ownSigns = `
  vemo.vitals.vitalsModule.viewModels.pulseRateDetailsViewModel.onAddVitalTapped = () =>
    showMessage('Our nurse takes your pulse.');
`;

test('the rows of the profile and of the vitals lead where the clinic wants', async ({ isMobile, openHome, page }) => {
  test.skip(isMobile, 'The size of the page makes no difference.');
  await useEdition(page, ownSigns);
  await openHome(page, { hash: '#tabstrip-profile' });
  await expect(tab(page)).toBeVisible();
  // Closes the notice after reading it, because an open notice would lie over the next thing to be
  // clicked.
  const read = async (text: string) => {
    await expect(page.getByText(text)).toBeVisible();
    await page.getByRole('button', { name: 'OK', exact: true }).click();
  };
  // A custom property is returned as it was written and not converted to `rgb(...)`, so it can be
  // compared with the hexadecimal text. It is polled since the clinic's colours can arrive after
  // its tab.
  const colour = `getComputedStyle(document.documentElement).getPropertyValue('--ion-color-primary')`;
  await expect.poll(() => page.evaluate(colour)).toBe('#9b2553');
  await page.locator('#profile-vouchers').click();
  await read('Ask for vouchers at our desk.');
  await page.locator('#profile-vitals').click();
  await page.locator('#vitalsList').getByText('Weight', { exact: true }).click();
  await read('We weigh you at each visit.');
  // For the pulse only the action behind "Add" is replaced. So this row must still open the
  // application's details, unlike the row for the weight, which shows a notice at once.
  await page.locator('#vitalsList').getByText('Pulse Rate', { exact: true }).click();
  await expect(page.locator('#vital-details-title')).toHaveText('Pulse Rate');
  await page.locator('#vital-details').getByRole('button', { name: 'Add' }).click();
  await read('Our nurse takes your pulse.');
});

/** Script that opens a view of the clinic's own above the profile. */
const ownView = `
  $vs.register('clinic-hours', '#tabstrip-profile-hours', { viewTemplate: '#clinic-view', hasTabStrip: true });
  openHours = () => void $vs.navigateToView('clinic-hours', { name: 'Martha' });
`;

test('"Back" passes over a clinic\'s own view that was left with its tab', async ({ isMobile, openHome, page }) => {
  test.skip(isMobile, 'The size of the page makes no difference.');
  await useEdition(page, ownView);
  await openHome(page, { hash: '#tabstrip-search' });
  await expect(tab(page)).toBeVisible();
  await page.locator('[data-section=profile]').click();
  await expect(page.locator('#tabstrip-profile')).toBeVisible();
  // The script assigns `openHours` without declaring it, which makes it a global. Passing the call
  // as a string lets it be found without a type for it.
  await page.evaluate('openHours()');
  await expect(page.locator('#tabstrip-profile-hours')).toBeVisible();
  await page.locator('[data-section=messages]').click();
  await expect(page.locator('#tabstrip-messages')).toBeVisible();
  // The way here was search, profile, the clinic's view, messages. Two steps back must lead to the
  // profile and then to the search. If the clinic's view still counted as a step, the first round
  // would end there and fail.
  for (const section of ['profile', 'search']) {
    await page.goBack();
    await expect(page.locator(`#tabstrip-${section}`)).toBeVisible();
  }
});

/** Script that replaces functions of the application by functions that note each call. */
const notes = `
  asked = [];
  const note = (owner, names) =>
    names.split(' ').forEach((name) => {
      const own = owner[name];
      owner[name] = function (...facts) {
        asked.push(name);
        return own.apply(this, facts);
      };
    });
  note(vemo, 'navigate');
  note($vs, 'navigateToView');
  const strip = document.getElementById('sectionTabStrip');
  strip.querySelector('[data-section=search]').remove();
  strip.insertAdjacentHTML('beforeend', '<a data-section="diary">Diary</a>');
  $ms.register('diary', { prepareDefaultView: (done) => (asked.push('diary'), done()) });
  note(
    vemo.condition.conditionModule,
    'prepareActiveEntity onLoadNewEntities changeEntitySeverity5 prepareChildEntity ' +
      'openConditionMenu openSymptomMenu onItemTypeSelected runCheck showHideCompleted',
  );
  note($ms.getModuleByName('vitals'), 'loadAsyncFeaturesConfig navigateToVitalDetailsView');
  note(vemo.vitals.bodyTemperatureDetailsViewModel.prototype, 'selectImperial');
  note(vemo.vitals.bodyTemperatureAddViewModel.prototype, 'selectCelsius changeTemperatureUnit');
  const list = $ms.getModuleByName('messages').factory.createMessagesViewModel();
  note(Object.getPrototypeOf(list), 'prepareThreadModel');
`;

test('a clinic’s script finds the tabs on the page, also where it decides what is seen first', async ({
  openHome,
  page,
}) => {
  const link = '<a href="/diary">Diary</a>';
  // The script uses the tab strip at once, without waiting for anything. If the element were not
  // in the document yet, `getElementById` would return null and the link would never appear. The
  // link has double quotes inside, so it fits between the single quotes of the script.
  await useEdition(page, `document.getElementById('sectionTabStrip').insertAdjacentHTML('beforeend', '${link}');`);
  await openHome(page);
  await expect(page.getByRole('link', { name: 'Diary' })).toBeVisible();
});

test('functions that a clinic puts in place are asked by our own screens, at their moment', async ({
  isMobile,
  openHome,
  page,
}) => {
  test.skip(isMobile, 'The size of the page makes no difference.');
  await useEdition(page, notes);
  await openHome(page, { hash: '#tabstrip-calendars' });
  await expect(tab(page)).toBeVisible();
  // `typeof` gives "undefined" for a name that doesn't exist yet, where reading the name would
  // throw. So it can be polled from the start. An array counts as "object".
  await expect.poll(() => page.evaluate('typeof asked')).toBe('object');
  // `splice(0)` returns all the notes and empties the list in the same step. Each check therefore
  // sees only the calls since the last reading. It doesn't wait, so the screen must have reacted
  // before it is called.
  const asked = () => page.evaluate('asked.splice(0)');
  // Throws away what was noted while the application started.
  await asked();
  // The script adds just a bare link with `data-section="diary"`. The application has to make a
  // button with this id from it, and the button must call the module that the script registered
  // under that name.
  await page.locator('#open-diary').click();
  expect(await asked()).toContain('diary');
  // The script took the link for the search out of the strip, so no button may be made for it.
  await expect(page.locator('#open-search')).toHaveCount(0);
  await page.locator('[data-section=condition]').click();
  const shown = page.locator('#tabstrip-condition-view');
  await expect(shown.locator('#conditionModifyName')).toBeVisible();
  await shown.locator('#conditionSeverityButton').click();
  expect(await asked()).toEqual(expect.arrayContaining(['navigate', 'prepareActiveEntity']));
  await page.getByRole('button', { name: 'Very High' }).click();
  expect(await asked()).toContain('changeEntitySeverity5');
  await shown.locator('#symptomsHolder .open').first().click();
  await expect(page.locator('#tabstrip-condition-symptom')).toBeVisible();
  expect(await asked()).toEqual(expect.arrayContaining(['prepareChildEntity', 'navigateToView']));
  await page.goBack();
  // Each row works on the screen that the row before has left, so their order can't be changed.
  // Rows without a name only lead on to the next state; what they call stays in the list until the
  // next row with a name reads it. The locators are looked up at the click, so they may name
  // buttons that don't exist yet. The last row leaves its menu open for the click after the loop.
  for (const [tapped, name] of [
    [shown.getByRole('button', { name: /: No longer observed$/ }).first()],
    [page.getByRole('button', { name: 'Done' })],
    [shown.getByRole('button', { name: 'Hide' }), 'showHideCompleted'],
    [shown.locator('ion-segment-button', { hasText: 'Notes' }), 'onItemTypeSelected'],
    [shown.getByRole('button', { name: 'Check' }), 'runCheck'],
    [page.getByRole('button', { name: 'Cancel', exact: true })],
    [shown.getByRole('button', { name: 'More actions' }), 'openConditionMenu'],
  ] as const) {
    await tapped.click();
    if (name) expect(await asked()).toContain(name);
  }
  await page.getByRole('button', { name: 'No longer observed', exact: true }).click();
  await page.getByRole('button', { name: 'Done' }).click();
  await expect(page.getByText(/^Good that .* is over!$/)).toBeVisible();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await page.locator('[data-section=profile]').click();
  await page.locator('#profile-vitals').click();
  await page.locator('#vitalsList').getByText('Body Temperature', { exact: true }).click();
  await expect(page.locator('#vital-details-title')).toHaveText('Body Temperature');
  expect(await asked()).toEqual(expect.arrayContaining(['loadAsyncFeaturesConfig', 'navigateToVitalDetailsView']));
  await page.locator('#vital-details').getByRole('radio', { name: '°F' }).check();
  // An exact comparison: the list was emptied just before, so the choice of °F must cause this one
  // call and no second one.
  expect(await asked()).toEqual(['selectImperial']);
  await page.locator('#vital-details').getByRole('button', { name: 'Add' }).click();
  await page.locator('#add-body-temperature').getByRole('radio', { name: '°C' }).check();
  // Other names are allowed here, because opening the view with "Add" took place after the last
  // reading and may have left notes as well.
  expect(await asked()).toEqual(expect.arrayContaining(['selectCelsius', 'changeTemperatureUnit']));
  await page.locator('#add-body-temperature').getByRole('button', { name: 'Cancel' }).click();
  await page.locator('[data-section=messages]').click();
  await expect(page.locator('.thread-row').first()).toBeVisible();
  // The script replaced this function on the prototype, which it reached through a list that it
  // created itself. The application's own list must share that prototype, or the call would not be
  // noted.
  expect(await asked()).toContain('prepareThreadModel');
});

test('a condition or treatment that a script shows is the one that the buttons change', async ({
  baseURL,
  isMobile,
  page,
}) => {
  test.skip(isMobile, 'The size of the page makes no difference.');
  // A service with exactly three active conditions. Since the fixture's `openHome` isn't used with
  // it, the address comes from this `Control`.
  const control = await Control.start(new URL(baseURL!).origin, { illnesses: { active: 3 } });
  await useEdition(page);
  await page.goto(control.openAddress('/m/?desktop=1#tabstrip-condition'));
  await expect(tab(page)).toBeVisible();
  const screen = page.locator('#tabstrip-condition-view');
  // Three ways to show something from a script, each with the condition that must then be on the
  // screen: the second entity is "Condition 2", the first treatment leads to "Condition 1", and
  // the third entity is "Condition 3". The last one stays current, which the deletion below relies
  // on.
  for (const [place, show] of [
    'vemo.condition.conditionModule.showEntity(vemo.condition.conditionModule.entities[1])',
    'vemo.treatment.treatmentModule.showEntity(vemo.treatment.treatmentModule.entities[0])',
    'vemo.condition.conditionModule.setCurrentEntity(vemo.condition.conditionModule.entities[2])',
  ].entries()) {
    await page.evaluate(show);
    await expect(screen.locator('#conditionModifyName')).toHaveText(`Condition ${[2, 1, 3][place]}`);
  }
  await screen.getByRole('button', { name: 'More actions' }).click();
  await page.getByRole('button', { name: 'Delete', exact: true }).click();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  const left = async () => (await control.records('condition')).map(({ name }) => name);
  // "Condition 3" must be gone, the one that the script showed last. If the buttons still worked
  // on an earlier one, another name would be missing here.
  await expect.poll(left).toEqual(['Condition 1', 'Condition 2']);
});

/** Script that puts the clinic's own text into the question before an app is installed. */
const ownTerms = `
  const { protocolService } = vemo.client;
  const ask = protocolService.createPrivacyViewModel;
  protocolService.createPrivacyViewModel = (...facts) =>
    Object.defineProperty(ask.apply(protocolService, facts), 'getBeforeInstallText', { value: 'Our dentists ask you to read' });
`;

test('a clinic’s own question about an app’s terms is asked by the catalogue, and from everywhere else', async ({
  control,
  isMobile,
  openHome,
  page,
}) => {
  test.skip(isMobile, 'The size of the page makes no difference.');
  // The script wraps `createPrivacyViewModel` and sets a text of its own on the object that comes
  // back. The question has that text only if the caller goes through the replaced function, so
  // finding the text proves the path.
  await useEdition(page, ownTerms);
  await openHome(page, { hash: '#tabstrip-profile' });
  await expect(tab(page)).toBeVisible();
  const entry = `{ key: 'own', name: 'Ours', termsLink: 'https://rosenhof.example/terms' }`;
  // Not awaited yet: the promise is settled only by the patient's answer, which the next lines
  // give. Awaiting it here would block the test.
  const answer = page.evaluate(`vemo.client.protocolService.showTermsAndConditions(${entry})`);
  // Serves for both questions, the one that the script opens and the one from the catalogue,
  // because the locator is looked up again each time.
  const question = page.getByRole('dialog').filter({ hasText: 'Our dentists ask you to read' });
  await question.getByRole('button', { name: 'I agree' }).click();
  expect(await answer).toBe(true);

  await page.evaluate('vemo.client.protocolService.addProtocol()');
  await page
    .getByRole('button', { name: /^Install/ })
    .last()
    .click();
  await question.getByRole('button', { name: 'Back' }).click();
  await expect(question).toBeHidden();
  // Going back counts as a refusal, so no request to install may have been sent.
  expect(await control.received('installProtocol')).toEqual([]);

  // A script can also install an app without the catalogue. The clinic's own tab must then stay open.
  await tab(page).click();
  await expect(page.locator('#tabstrip-clinic')).toBeVisible();
  // Picks an app that isn't installed yet and has no providers to choose from. `evaluate` waits
  // for the whole chain of promises, and the check after it doesn't poll, so the chain may end
  // only after the request was sent.
  await page.evaluate(`vemo.client.protocolService.getAllProtocols()
    .then((all) => vemo.client.protocolService.selectProtocolProvider(all.find((entry) => !entry.hasProviders && !entry.isInstalled)))`);
  // Exactly one, since the question that was refused above sent none.
  expect(await control.received('installProtocol')).toHaveLength(1);
  await expect(tab(page)).toHaveAttribute('aria-current', 'page');
  await expect(page.locator('#tabstrip-clinic')).toBeVisible();
});

/** Script of an edition that records the calls of its functions for the lists of conditions. */
const lists = `
  told = [];
  const tell = (name) => (...facts) => told.push([name, ...facts.map((fact) => fact.length ?? fact)].join(' '));
  const conditions = vemo.condition.conditionModule;
  for (const name of ['onLoadMoreAfterDelete', 'onLoadCachedEntities']) conditions[name] = tell(name);
  conditions.onLoadMoreOldEntities = ({ length }) =>
    told.push('onLoadMoreOldEntities ' + length + ' to ' + conditions.oldEntities.length);
`;

test('a clinic hears of each further page of past conditions, and when only the device’s copy can be shown', async ({
  baseURL,
  isMobile,
  page,
}) => {
  test.skip(isMobile, 'The size of the page makes no difference.');
  // Seven past conditions are more than the list shows at first. That leaves a second page to be
  // loaded.
  const control = await Control.start(new URL(baseURL!).origin, { illnesses: { active: 1, past: 7 } });
  await useEdition(page, lists);
  await page.goto(control.openAddress('/m/?desktop=1#tabstrip-condition'));
  await expect(tab(page)).toBeVisible();
  const told = () => page.evaluate('told');
  const rows = page.locator('#oldConditionsList .list-row');
  await page.locator('#tabstrip-condition-view').getByRole('button', { name: 'Conditions' }).click();
  await page.getByRole('button', { name: 'Show: Past' }).click();
  await expect(rows).toHaveCount(5);
  // The first page has five rows, and each round deletes one: 4, 3, 2, 1 are left. With the last
  // row gone, `left` is 0 and the expected number becomes 2, the rest of the seven, which must be
  // loaded without a further touch.
  for (let left = 4; left >= 0; left--) {
    await page
      .getByRole('button', { name: /^Delete Past condition/ })
      .first()
      .press('Enter');
    await expect(rows).toHaveCount(left || 2);
  }
  // The clinic hears of a page with 2 conditions while the list holds 0, which means that it is
  // told before they are added. The first page of five isn't reported, and the call after the
  // deletion comes second and has no arguments.
  const ofPages = ['onLoadMoreOldEntities 2 to 0', 'onLoadMoreAfterDelete'];
  expect(await told()).toEqual(ofPages);

  // While the tab is hidden, a record changes at the service and the next request for conditions
  // is made to fail. When the patient returns, there is news that can't be fetched, so only the
  // copy on the device is left to show.
  await turnTab(page, 'hidden');
  const [condition] = await control.records('condition');
  await control.changeRecord('condition', condition!._id, { name: 'Cold' });
  await control.disturb('condition/where', { status: 500 });
  await turnTab(page, 'visible');
  // The script notes the length of an argument if it has one, and otherwise the argument itself.
  // `true` has no length, so it appears as it is.
  await expect.poll(told).toEqual([...ofPages, 'onLoadCachedEntities true']);
});

/** Script with faulty functions. Each error may only cost the function itself. */
const faults = `
  Events.Messages.threadViewRender.bind(() => missing.step());
  Events.Profile.afterUpdateDoctorView.bind(({ viewModel }) => viewModel.missing.step());
  $ms.getModuleByName('messages').bindEvent('threadDataBound', () => missing.step());
  $ms.bind('appStartedEvent', () => missing.step());
  missing.step();
`;

test('a clinic has its own tab, notices, call card, prescriptions and doctors’ pages, also when some of its script fails', async ({
  control,
  isMobile,
  openHome,
  page,
}) => {
  test.skip(isMobile, 'The size of the page makes no difference.');
  // The functions in this script throw when their events occur, since nothing called `missing`
  // exists. Its last line throws while the script itself runs. That line must stay at the end, as
  // nothing after it would be carried out.
  await useEdition(page, faults);
  await openHome(page);
  await tab(page).click();
  const view = page.locator('#tabstrip-clinic');
  await expect(view).toHaveClass(/clinic-diary/);
  await expect(view.getByText('Good to see you, Martha')).toBeVisible();
  const send = async (pulse: string) => {
    await view.getByLabel('Pulse').fill(pulse);
    await view.getByRole('button', { name: 'Send to the clinic' }).click();
  };
  // An empty field must be answered by the form itself, with a request to fill it in. Only the
  // second try, with a number, is thanked for.
  await send('');
  await expect(view.getByRole('status')).toHaveText(/^Please enter/);
  await send('64');
  await expect(view.getByRole('status')).toHaveText('Thank you');
  // Looks at the latest request only. The pulse must be the number 64: the text "64" would not
  // match.
  expect((await control.received('/profile')).at(-1)!.body).toMatchObject({ pulseRate: 64 });

  // This message is sent without `isSilent`, since the clinic's news must announce it. The two
  // after it are only looked for in the conversation.
  await control.doctorWrites({ kind: 'prescription' });
  await expect(page.locator('#clinic-news')).toContainText('Dr. Anna Weber has written to you');
  await control.doctorWrites({ kind: 'payment', isSilent: true });
  await control.doctorWrites({ kind: 'call', isSilent: true });
  await page.locator('[data-section=messages]').click();
  await page.locator('.thread-row').filter({ hasText: 'Dr. Anna Weber' }).first().click();
  const thread = page.locator('#doctor-thread');
  await expect(thread.getByText('Dr. Anna Weber is ready for you')).toBeVisible();
  await thread.getByRole('button', { name: 'Collect it at the clinic' }).last().click();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await thread.getByRole('button', { name: 'Accept' }).last().click();
  await expect(page.getByText('You can also pay at our desk.')).toBeVisible();
  await page.getByRole('button', { name: 'Cancel' }).click();
  await thread.getByRole('button', { name: 'Dr. Anna Weber', exact: true }).click();
  await expect(page.getByText('Opening hours and prices: rosenhof.example')).toBeVisible();
  await page.goBack();
  // The label comes from the clinic's own card for calls. It must lead to the call even though the
  // script's functions for the conversation have failed.
  await thread.getByRole('button', { name: 'Enter the consulting room' }).click();
  await expect(page.locator('#video-call')).toBeVisible();
});

/** Script with typical mistakes: a field that some doctors lack, a name that no tab has, and `null` instead of an
 *  object. */
const mistakes = `
  document.getElementById('joinVideoCallMixin').innerHTML =
    '<p>{{ otherParticipant.fieldsWhite.room }}</p><button data-bind="click: onJoinCallClick">Enter</button>';
  const { tabs } = $ss.tabStrip;
  tabs.splice(0, tabs.length, ...tabs.filter(({ id }) => id === 'message'));
  Events.Messages.threadViewRender.bind(({ viewModel }) => {
    viewModel.buttons = null;
  });
`;

test('a clinic’s mistakes in its tabs, its buttons and its card for calls keep no patient from the doctor who calls', async ({
  control,
  isMobile,
  openHome,
  page,
}) => {
  test.skip(!isMobile, 'The size of the page makes no difference.');
  await useEdition(page, mistakes);
  await openHome(page);
  await control.doctorWrites({ kind: 'call', isSilent: true });
  // The script filters the tabs by an id that none of them has, so its list ends up empty. The way
  // to the messages must be there all the same.
  await page.locator('#open-messages').click();
  await page.locator('.thread-row').filter({ hasText: 'Dr. Anna Weber' }).first().click();
  // The script has set `buttons` to null for this conversation. Writing and sending must work
  // nevertheless, and exactly one message may arrive.
  await page.locator('#doctor-thread').getByRole('textbox', { name: 'Type a message...' }).fill('I am coming');
  await page.locator('#doctor-thread').getByRole('button', { name: 'Send', exact: true }).click();
  await expect.poll(async () => (await control.received('newMessage')).length).toBe(1);
  // The clinic's card says "Enter" and reads a field that this doctor may lack. What must be found
  // here is a button with the application's own label.
  await page.locator('.join-call').getByRole('button', { name: 'Start video call' }).click();
  await expect(page.locator('#video-call')).toBeVisible();
});

test('files of ours that only the clinic’s script needs, and that never come, keep no patient from the doctor who calls', async ({
  control,
  isMobile,
  openHome,
  page,
}) => {
  test.skip(!isMobile, 'The size of the page makes no difference.');
  // Puts the timers of the page under the control of the test. This has to come before the page
  // opens, or timers that are already running would follow the real time.
  await page.clock.install();
  await useEdition(page);
  // The handler neither answers nor aborts. The requests stay open for good, so the application
  // gets no error and can only stop waiting by its own clock.
  await page.route(/assets\/(of-editions|time-zones)/, () => {});
  // Both waits start before the page opens, so that neither request is missed, and they are
  // collected one by one below.
  const isAsked = ['of-editions', 'time-zones'].map((file) => page.waitForRequest(`**/assets/${file}*`));
  const isFollowed = page.waitForEvent('console', (message) => message.text().includes('event stream open'));
  await openHome(page);
  // The clock may move only after the first file was asked for. If it moved earlier, the
  // application would begin its wait afterwards and the ten seconds would not count.
  await isAsked[0];
  await page.clock.fastForward(10_000);
  await isFollowed;
  // By now the event stream is open although the first file has not come. A call from the doctor
  // must therefore reach the patient.
  await control.doctorWrites({ kind: 'call' });
  await expect(page.locator('#message-notification-popup')).toContainText('Dr. Anna Weber');
  // The second file is asked for later than the first, so it gets a wait of its own. After 15 more
  // seconds without it, the number of messages must appear at the tab.
  await isAsked[1];
  await page.clock.fastForward(15_000);
  await expect(page.locator('#open-messages')).toContainText(/\d/);
});

/** Script that removes the card for calls and all tabs. A clinic may want that, so the application can't treat it as a
 *  mistake. */
const omissions = `
  document.getElementById('joinVideoCallMixin').innerHTML = '';
  $ss.tabStrip.tabs = [];
`;

test('a doctor who calls is also found where a clinic has no tab for messages and no card for calls', async ({
  control,
  isMobile,
  openHome,
  page,
}) => {
  test.skip(!isMobile, 'The size of the page makes no difference.');
  await useEdition(page, omissions);
  // The call is made before the page opens, so no live event can announce it. The application has
  // to find it in what the service has stored.
  await control.doctorWrites({ kind: 'call', isSilent: true });
  await openHome(page);
  await page.locator('#open-messages').click();
  await page.locator('.thread-row').filter({ hasText: 'Dr. Anna Weber' }).first().click();
  const bar = page.locator('.thread-bar');
  const join = bar.getByRole('button', { name: 'Start video call' });
  // A string must equal the whole class attribute, so the button may have no other class beside
  // this one.
  await expect(join).toHaveClass('is-calling');
  // The button must stand out without getting wider, so that nothing else moves.
  const widthOf = async (button: Locator) => (await button.boundingBox())!.width;
  // The button for audio calls has the ordinary size and serves as the measure.
  expect(await widthOf(join)).toBe(await widthOf(bar.getByRole('button', { name: 'Audio call' })));
  await join.click();
  await expect(page.locator('#video-call')).toBeVisible();
});

/** Runs in the page. Notes each screen that the patient sees, from the first moment on. */
function noteScreens() {
  const seen: string[] = [];
  // Stored as a global, so that the test can read the list by its name. The function is sent to
  // the page as text and can use nothing else from this module. It runs again at each load, which
  // gives every load a list of its own.
  Object.assign(globalThis, { seen });
  const look = () => {
    // As long as the start screen isn't in the document, `hidden` is undefined and the page counts
    // as covered. So the first moments are noted as "start", too.
    const isCovered = !document.querySelector<HTMLElement>('#app-starting')?.hidden;
    const view = [...document.querySelectorAll('.views > [id]')].find((one) => one.checkVisibility());
    const screen = isCovered ? 'start' : (view?.id ?? 'nothing');
    // Only changes are noted. A screen that stays for a thousand frames takes one entry.
    if (seen.at(-1) !== screen) seen.push(screen);
    // Looks again at each frame, so even a screen that flashes up for a moment is caught.
    requestAnimationFrame(look);
  };
  requestAnimationFrame(look);
}

test('a patient stays in the clinic’s own tab after a reload, and begins in one that it has kept', async ({
  isMobile,
  openHome,
  page,
}) => {
  test.skip(isMobile, 'The size of the page makes no difference.');
  // Takes away the tab for the search. The application must then begin in a tab that is left,
  // which is the one for messages.
  await useEdition(page, `$ss.tabStrip.tabs = $ss.tabStrip.tabs.filter(({ id }) => id !== 'search');`);
  await page.addInitScript(noteScreens);
  await openHome(page);
  const seen = () => page.evaluate('seen');
  await expect(page.locator('#tabstrip-messages')).toBeVisible();
  // The list must match exactly. If another screen, or none at all, were seen between the start
  // and the messages, there would be a third entry.
  await expect.poll(seen).toEqual(['start', 'tabstrip-messages']);
  await tab(page).click();
  await expect(page.getByText('Good to see you, Martha')).toBeVisible();
  await page.reload();
  await expect(page.getByText('Good to see you, Martha')).toBeVisible();
  // The reload began a new list, so the messages from the first start are not in it. The patient
  // must come straight back to the clinic's tab, with no other screen in between.
  await expect.poll(seen).toEqual(['start', 'tabstrip-clinic']);
  await expect(tab(page)).toHaveAttribute('aria-current', 'page');
});
