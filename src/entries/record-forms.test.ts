/*
 * Plays the same story with each form in `forms`: open it on a copy of a record, change the stored
 * record as if from elsewhere, then save. The tests compare what was read, written and asked on
 * the simulated device. Two further tests cover a save whose answer is lost, and check that
 * `forms` leaves out no form that the search finds.
 */
import { expect, test, vi } from 'vitest';
import type { PdfElement } from '../documents/model/pdf-boxes';
import { PdfBoxesForm } from '../documents/screens/document/pdf-boxes-form';
import { type RecordForm, saveOwnChanges } from '../shell/forms/record-form';
import { RequestError } from '../shell/requests/request-error';
import { plainCopy } from '../toolkit';
import { device, forms } from './saving-simulation/played-forms';

const named = forms.map((one) => [(one.form as unknown as { name: string }).name, one] as const);

test.each(named)(
  '%s without a change sends nothing, and asks for nothing',
  async (_name, { open, record, save, there }) => {
    const stored = plainCopy(record);
    const here = device(stored);
    const form = await open(plainCopy(record), here);
    // Must come after `open`, so that the form still holds the old values when the record changes
    // elsewhere.
    Object.assign(stored, there);
    await save(form);
    expect([here.read.mock.calls, here.write.mock.calls]).toEqual([[], []]);
  },
);

test.each(named)('%s: what was changed here and elsewhere is in the record, after one read', async (_name, one) => {
  const stored = plainCopy(one.record);
  const here = device(stored);
  const form = await one.open(plainCopy(one.record), here);
  Object.assign(stored, one.there);
  one.enter(form);
  await one.save(form);
  expect(stored).toMatchObject(one.both);
  expect([here.read.mock.calls.length, here.showConfirmWithOptions.mock.calls]).toEqual([1, []]);
});

test.each(named.filter(([, { typed }]) => typed))('%s replaces no text without a question', async (_name, one) => {
  const [there, words] = one.typed!;
  const stored = plainCopy(one.record);
  const here = device(stored);
  const form = await one.open(plainCopy(one.record), here);
  Object.assign(stored, there);
  one.enter(form);
  // Kept as text, because a reference to the object would also show later changes, and the
  // comparison below would prove nothing.
  const entered = JSON.stringify((form as RecordForm<object>).entered);
  // Refuses only the first question. The second save below gets the device's usual answer, and
  // then the text from elsewhere is replaced.
  here.showConfirmWithOptions.mockResolvedValueOnce(false);
  await one.save(form);
  expect(here.showConfirmWithOptions.mock.lastCall![0].message).toContain(`\n\n${words}\n\n`);
  expect([here.write.mock.calls, JSON.stringify((form as RecordForm<object>).entered)]).toEqual([[], entered]);
  await one.save(form);
  expect(stored).not.toMatchObject(there);
});

test('a text box that is moved after a lost answer stands on the document once', async () => {
  const stored = { _id: 'a', docPdfData: null };
  // `store()` runs before `answer` is called, so the first save does reach the record and only its
  // answer fails. Later calls return normally.
  const answer = vi.fn().mockImplementationOnce(() => {
    throw RequestError.of({ status: 504 });
  });
  const { services } = device(stored, { read() {}, write: (store) => answer(store()) });
  const box = { type: 'text', text: 'Martha', left: 10, top: 20 } as PdfElement;
  const form = new PdfBoxesForm(services, plainCopy(stored) as never, () => [[box]]);
  await expect(saveOwnChanges(form, services)).rejects.toThrow();
  // Moves the box that the record already holds from the first save. The second save must replace
  // it, not add another one beside it.
  box.top = 90;
  await saveOwnChanges(form, services);
  expect(stored.docPdfData).toEqual({ elementsEdit: [[box]] });
});

test('every form that changes a stored record is tried here', async () => {
  const sources = import.meta.glob<string>('../**/*-{form,view-model}.ts', {
    query: '?raw',
    import: 'default',
    eager: true,
  });
  // Without `eager`, this gives functions that import a file only when called. The raw texts above
  // decide which of them are called.
  const files = import.meta.glob<Record<string, unknown>>('../**/*-{form,view-model}.ts');
  // Loads only the files that contain a form for records, because loading all files takes seconds.
  const paths = Object.keys(files).filter((path) => sources[path]!.includes('RecordForm<'));
  const modules = await Promise.all(paths.map((path) => files[path]!()));
  const found = modules.flatMap((exports) => Object.values(exports)).filter((one) => typeof one === 'function');
  // A form also counts as tried if a played form directly extends it, since the prototype of a
  // class is its parent class.
  const isTried = (form: object) => forms.some((one) => one.form === form || Object.getPrototypeOf(one.form) === form);
  expect(found.filter((form) => form.prototype?.readStored && !isTried(form))).toEqual([]);
  // Guards the check above, which would also pass with an empty list if the patterns or the search
  // text no longer matched anything.
  expect(found.length).toBeGreaterThan(5);
});
