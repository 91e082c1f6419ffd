/*
 * Fills in medical forms as a patient and checks what reaches the service. Requests come from a
 * doctor's message, in a chat-like view or with one question on each page, or from an app on the
 * profile. The tests break off, go back, reload and make sending fail, and expect answers to
 * survive and a form to be stored once. The last test opens a filled form directly and checks that
 * its contents are displayed without being run or fetched. Shared helpers work on the view named
 * by `FORM`, so a request must be opened first.
 */
import { readFileSync } from 'node:fs';
import type { Page } from '@playwright/test';
import type { CompletedMedicalForm } from '../src/assistant';
import { expect, test } from './support/fixtures';
import { goBack, press, view } from './support/steps';

const photo = {
  name: 'findings.jpg',
  mimeType: 'image/jpeg',
  buffer: readFileSync(new URL('../service/demo/files/rash.jpg', import.meta.url)),
};

const FORM = 'fill-questions';
const text = (page: Page) => view(page, FORM).getByRole('textbox');
const write = async (page: Page, answer: string) => {
  await text(page).fill(answer);
  await press(page, FORM, 'Send');
};
/** Expects that this question is shown and waits for an answer. */
const asks = (page: Page, question: string) =>
  expect(view(page, FORM).getByRole('group', { name: question }).or(view(page, FORM).getByRole('form'))).toBeVisible();

/**
 * `last` takes the latest request in the conversation, as older messages may offer a button with
 * the same name.
 */
async function openRequest(page: Page, button: string) {
  await page.locator('#tabstrip-messages .thread-row').filter({ hasText: /Weber/ }).first().click();
  await view(page, 'doctor-thread').getByRole('button', { name: button, exact: true }).last().click();
}

/**
 * The personal details come before the questions on every start, also when a half-filled form is
 * resumed.
 */
async function goOn(page: Page) {
  await press(page, 'fill-person-details', 'Continue');
  await expect(view(page, FORM)).toBeVisible();
}

async function upload(page: Page) {
  // The wait for the file chooser starts before the presses that lead to it, because the event is
  // not repeated.
  const chooser = page.waitForEvent('filechooser');
  await press(page, FORM, 'Upload images and documents');
  await page.getByRole('button', { name: 'Upload image', exact: true }).click();
  await (await chooser).setFiles([photo]);
  await press(page, 'select-image-preview', 'Use');
}

/**
 * Draws one stroke at fixed distances from the corner of the box. The box is measured on each
 * call, so the stroke has the same shape wherever the layout puts it.
 */
async function sign(page: Page) {
  const box = (await page.locator('.user-signature-box').boundingBox())!;
  await page.mouse.move(box.x + 20, box.y + 40);
  await page.mouse.down();
  // Several steps give the line points in between, as a finger would; a single jump would send
  // just one move.
  await page.mouse.move(box.x + 90, box.y + 90, { steps: 4 });
  await page.mouse.up();
}

test('every kind of question is answered, with breaks; the form arrives once, whatever the line does', async ({
  page,
  control,
  isMobile,
  openHome,
}) => {
  test.skip(!isMobile, 'the questions are the same on every screen');
  // The request is written before the page opens, so it is already in the conversation.
  await control.doctorWrites({ kind: 'fullQuestionnaire', isSilent: true });
  await openHome(page, { hash: '#tabstrip-messages' });
  await openRequest(page, 'Start now');
  await goOn(page);
  // Markup as an answer: it is compared literally with the stored form at the end.
  await write(page, '<b>Knee</b>');
  await press(page, FORM, 'Yes');
  await view(page, FORM).getByLabel('Quiet').check();
  await press(page, FORM, 'Done');
  await asks(page, 'How well can you walk?');

  // Closes the page and opens it again, as the patient may do hours later.
  await page.goto('/m/#tabstrip-messages');
  // A `goto` that changes only the hash keeps the document, so the reload makes sure that the form
  // is restored from what was kept and not from memory.
  await page.reload();
  await openRequest(page, 'Start now');
  await goOn(page);
  // The form resumes at the question about walking, without asking the three answered ones again.
  // The scale's ends are explained by descriptions.
  await expect(view(page, FORM).getByRole('button', { name: '5' })).toHaveAccessibleDescription('Very well');
  await press(page, FORM, '4');
  await press(page, FORM, 'Yes');
  await write(page, 'Pollen');
  // Undo must take back the last answer and put it into the text field for correction. "Pollen"
  // alone must not appear in the stored answers.
  await press(page, FORM, 'Undo');
  await expect(text(page)).toHaveValue('Pollen');
  await write(page, 'Pollen, nuts');
  await asks(page, 'What do you eat?');

  // A second break, this time by leaving the view without a reload. The question about food must
  // be the next one afterwards.
  await goBack(page, FORM);
  await goOn(page);
  await press(page, FORM, 'Select');
  const values = view(page, 'form-select-value');
  await values.getByLabel('No milk').check();
  // The search hides entries that don't match. "No milk", checked before it, must still be part of
  // the answer, which is stored as "No milk, Halal".
  await values.getByPlaceholder('Search...').fill('halal');
  await values.getByLabel('Halal').check();
  await press(page, 'form-select-value', 'Done');
  await expect(view(page, FORM).getByRole('group', { name: 'Which doctor knows you best?' })).toBeFocused();
  await press(page, FORM, 'Select');
  await press(page, 'choose-doctor', /Petrov/);
  // Day 3, month 4 and year 2020 are stored as "03 Apr 2020", which would reveal swapped fields or
  // a month counted from zero.
  for (const [name, value] of Object.entries({ Day: '3', Month: '4', Year: '2020' }))
    await view(page, FORM).getByRole('combobox', { name }).selectOption(value);
  await press(page, FORM, 'Done');
  await upload(page);
  await press(page, FORM, 'Continue');
  await sign(page);
  // The phone is turned, and turned back. After that, the signature must be the same as before.
  const line = page.locator('.user-signature-box path').first();
  const drawn = (await line.getAttribute('d'))!;
  const { height, width } = page.viewportSize()!;
  // Width and height are swapped and then restored, and the same stroke is drawn at each size. If
  // the box kept the scale of the turned screen, the first path would differ from `drawn`.
  for (const viewport of [
    { height: width, width: height },
    { height, width },
  ]) {
    await page.setViewportSize(viewport);
    await sign(page);
  }
  await expect(line).toHaveAttribute('d', drawn);
  await press(page, FORM, 'Done');

  const end = async () => {
    await press(page, FORM, 'Send to the clinic');
    await expect(view(page, 'doctor-thread')).toBeVisible();
  };
  // Closes the error message, opens the request again and sends at once. No question is answered
  // here, so this works only if the failed attempt kept every answer, including the photo and the
  // signature.
  const sendAgain = async () => {
    await page.getByRole('alertdialog').getByRole('button').click();
    await press(page, 'doctor-thread', 'Start now');
    await goOn(page);
    await end();
  };
  // Three attempts fail in different ways: the service refuses, the connection drops before an
  // answer, and the reply is lost after storing. The fourth attempt then repeats a form that the
  // service already has, and must not add a second one.
  await control.disturb('newMessage', { status: 503 });
  await end();
  await control.disturb('newMessage', { drop: true });
  await sendAgain();
  // The service stores the form, but its reply is lost.
  await control.disturb('newMessage', { after: true, drop: true });
  await sendAgain();
  // No empty message may be in the conversation.
  await expect(view(page, 'doctor-thread').getByRole('article').filter({ hasText: /^\s*$/ })).toHaveCount(0);
  await page
    .locator('.card-box')
    .filter({ hasText: 'Admission to the clinic' })
    .getByRole('button', { name: 'View' })
    .click();
  const result = view(page, 'medical-form-result');
  await expect(result).toContainText('Pollen, nuts');
  await expect(result.getByRole('img', { name: 'Attached signature' })).toBeVisible();
  await expect(result.getByRole('button', { name: 'Book an appointment' })).toBeVisible();

  const messages = await control.records('message');
  // Returning an empty array drops a message from the result, so only copies of this form are
  // counted.
  const forms = messages.flatMap(({ customMessageData }) => {
    const form = (customMessageData as { medicalFormData?: CompletedMedicalForm } | undefined)?.medicalFormData;
    return form?.formName === 'Admission to the clinic' ? form : [];
  });
  expect(forms).toHaveLength(1);
  // The order is that of the questions. Earlier versions of an answer must not appear beside the
  // final ones.
  expect(forms[0]!.formAnswers!.map(({ a }) => a)).toEqual([
    '<b>Knee</b>',
    'Yes',
    'Quiet',
    '4',
    'Yes',
    'Pollen, nuts',
    'No milk, Halal',
    expect.stringContaining('Petrov'),
    '03 Apr 2020',
    '1 attached file',
    'Attached signature',
  ]);
  // The age depends on whether her birthday in March was already this year.
  const value = expect.stringMatching(/^5[78]$/);
  expect(forms[0]!.patientData.patientProps).toContainEqual({ name: 'customProp1', label: 'Age', value });
});

test('a form of an app: answers that could not be recorded are there again, and are recorded once', async ({
  page,
  control,
  isMobile,
  openHome,
}) => {
  test.skip(isMobile, 'once is enough');
  await openHome(page, { hash: '#tabstrip-profile' });
  await page.getByRole('button', { name: /^Blood pressure diary/ }).click();
  await press(page, 'show-protocol', 'Answer four questions');
  await expect(view(page, FORM)).toHaveClass(/protocol-view/);
  // The answer is given, the view left and the form opened again: "Rarely" must still be there,
  // and the follow-up question about stress must still wait for its answer.
  await press(page, FORM, 'Rarely');
  await expect(view(page, FORM)).toContainText('How often are you under stress?');
  await goBack(page, FORM);
  await press(page, 'show-protocol', 'Answer four questions');
  await expect(view(page, FORM)).toContainText('Rarely');
  await press(page, FORM, 'Often');
  await write(page, 'Work');
  await expect(view(page, FORM)).toContainText('How do you exercise?');
  await write(page, 'I swim');
  // Makes the recording fail after the last answer, so the complete form has to be kept for
  // another try.
  await control.disturb('addProtocolItems', { status: 503 });
  await press(page, FORM, 'Done');
  await page.getByRole('alertdialog').getByRole('button').click();
  await press(page, 'show-protocol', 'Answer four questions');
  // The last answer is back, and Done alone records the form. Nothing is typed a second time.
  await expect(view(page, FORM)).toContainText('I swim');
  await press(page, FORM, 'Done');
  await press(page, 'show-protocol', 'See your answers');
  // Question and answer stand in neighbouring elements, whose texts are joined without a space.
  await expect(view(page, 'medical-form-result')).toContainText('What is behind it?Work');
  const [installed] = await control.records('installedProtocol');
  // Other kinds of items may be recorded for the app too. Exactly one form shows that the refused
  // attempt left no copy.
  const recorded = (installed!.clientItems as { type: string }[]).filter(({ type }) => type === 'form');
  expect(recorded).toHaveLength(1);
});

test('one question on each page: back through the pages, and no way out without a question', async ({
  page,
  control,
  isMobile,
  openHome,
}) => {
  await control.doctorWrites({ kind: 'pagedQuestionnaire', isSilent: true });
  await openHome(page, { hash: '#tabstrip-messages' });
  await openRequest(page, 'Start now');
  const form = view(page, 'fill-typeform');
  await form.getByRole('button', { name: 'Yes' }).click();
  await form.getByRole('button', { name: 'Next' }).click();
  await form.getByLabel('The rooms').check();
  await form.getByRole('button', { name: 'Next' }).click();
  await expect(form.getByPlaceholder('Every hint helps…')).toBeVisible();
  // The phone's own back step must lead to the previous question, just as the Back button does,
  // and not out of the form.
  if (isMobile) await page.goBack();
  else await form.getByRole('button', { name: 'Back' }).click();
  await form.getByLabel('The doctor').check();
  // Goes one page further back and forward again, so that the page with the checkboxes is shown
  // anew. Both choices, made on separate visits, must be restored.
  await form.getByRole('button', { name: 'Back' }).click();
  await form.getByRole('button', { name: 'Next' }).click();
  for (const name of ['The rooms', 'The doctor']) await expect(form.getByLabel(name)).toBeChecked();
  // Closing a started form asks first. After "Stay" the same page must be there, so Next leads on
  // to the text question.
  await form.getByRole('button', { name: 'Close' }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Stay' }).click();
  await form.getByRole('button', { name: 'Next' }).click();
  await form.getByRole('textbox').fill('Shorter queues');
  await form.getByRole('button', { name: 'Go on' }).click();
  await form.getByRole('button', { name: 'Send' }).click();
  const sent = page.locator('.card-box').filter({ hasText: 'How was your visit?' });
  await expect(sent).toContainText('completed');
  // The button that opened the form is gone, so the card's own button must have the focus.
  await expect(sent.getByRole('button')).toBeFocused();
});

test('whatever a form holds is text, and a signature a picture', async ({ page, isMobile, openHome }) => {
  test.skip(!isMobile, 'once is enough');
  // Combines an image whose error handler would set `isHit`, something that looks like a link, and
  // 10,000 characters of filler. The text ends with a space, which is why it is trimmed before the
  // search below.
  const hostile = `<img src=x onerror="window.isHit = true"> See www.clinic.example/a?b=1. ${'long '.repeat(2000)}`;
  const signature = (markup: string) => ({ signatureData: { signature: markup } });
  // The drawing tries to run code in two ways, by `onload` and by a script element. Browsers run
  // neither when an SVG is displayed as an image.
  const script =
    '<svg xmlns="http://www.w3.org/2000/svg" onload="window.isHit = true"><script>isHit = true</script></svg>';
  const form = {
    formName: hostile.slice(0, 60),
    formAnswers: [
      { q: hostile, a: hostile },
      {
        q: 'Drawn',
        a: 'Attached signature',
        answerAction: 'attached_signature',
        answerData: signature(`data:image/svg+xml,${encodeURIComponent(script)}`),
      },
      {
        q: 'From elsewhere',
        a: 'No picture',
        answerAction: 'attached_signature',
        answerData: signature('https://elsewhere.example/spy.svg'),
      },
    ],
    patientData: { patientProps: [{ name: 'x', label: '<i>Label</i>', value: hostile.slice(0, 60) }] },
  };
  const foreign: string[] = [];
  // Listening starts before the page opens, so any attempt to fetch the foreign signature is
  // recorded, even if it fails.
  page.on('request', (request) => void (request.url().includes('elsewhere') && foreign.push(request.url())));
  await openHome(page, { hash: '#tabstrip-profile' });
  await expect(page.getByRole('button', { name: 'My specialists' })).toBeVisible();
  // The form is handed straight to the page's messages module, so its contents reach the view
  // without passing through the questions or the service.
  await page.evaluate((filled) => {
    const { vemo } = window as never as {
      vemo: { client: { moduleService: { getModuleByName(name: string): never } } };
    };
    const messages = vemo.client.moduleService.getModuleByName('messages') as { openFilledForm(form: object): void };
    messages.openFilledForm(filled);
  }, form);
  const result = view(page, 'medical-form-result');
  // Finding the tags as visible text shows that they were not turned into an element.
  await expect(result.getByText('<i>Label</i>')).toBeVisible();
  await expect(result.getByText(hostile.trim()).first()).toBeVisible();
  await expect(result.getByRole('img', { name: 'Attached signature' })).toHaveJSProperty('complete', true);
  await expect(result.getByText('No picture')).toBeVisible();
  expect([await page.evaluate('window.isHit'), foreign]).toEqual([undefined, []]);
});
