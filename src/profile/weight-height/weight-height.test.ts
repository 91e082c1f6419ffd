/*
 * Tests weight and height through a real form and the real service, while the other services are
 * faked. `open` fills a form from a record; the tests then type into it or overwrite its fields,
 * switch units, and compare the prepared pounds and inches. Texts and unit settings outlive a
 * single service, so a test that changes them affects later ones unless they are reset.
 */
import { beforeEach, expect, test } from 'vitest';
import { texts } from '../../localization';
import { homeTable } from '../../localization/texts/tables';
import { fakeServices } from '../../shell/fake-services';
import type { PatientProfile } from '../model/patient-profile';
import { valueConverter } from '../rules/value-converter';
import { WeightHeightForm } from './weight-height-form';
import { WeightHeightService } from './weight-height-service';

beforeEach(() => {
  Object.assign(texts, homeTable('en'), { _language: 'en' });
});

class Form extends WeightHeightForm {}

function open(record: PatientProfile) {
  const weightHeightService = new WeightHeightService(valueConverter);
  const form = new Form(fakeServices({ weightHeightService }));
  // Goes through the form's getter, which connects the form with the service; before that, the
  // service has no view model to fill.
  form.weightHeightService.initWeight(record);
  form.weightHeightService.initHeight(record);
  return { form, weightHeightService };
}

test('whoever looks at stored measures in the other unit changes nothing', () => {
  const { form } = open({ weight: 176.37, weightUnit: 1, height: 70, heightUnit: 1 });
  const stored = () => [form.weightHeightService.preparedWeight(), form.weightHeightService.preparedHeight()];
  // 70 inches are 177.8 cm and shown as 178. Converting 178 back would give about 70.08, so the
  // exact value must be returned while the text is unchanged.
  expect([form.weight, form.height, ...stored()]).toEqual(['80', '178', 176.37, 70]);
  form.selectImperialWeight(true);
  form.selectImperialHeight(true);
  expect([form.weight, form.height, form.heightInches, ...stored()]).toEqual(['176.37', '5', '10', 176.37, 70]);
  // Typed text differs from the shown text, so it counts from now on: 5 feet 11 are 71 inches.
  // Switching units then keeps 180 and 71 as the exact values behind the rounded 81.65 and 180.
  Object.assign(form, { weight: '180', heightInches: '11' });
  form.selectImperialWeight(false);
  form.selectImperialHeight(false);
  expect([form.weight, form.height, ...stored()]).toEqual(['81.65', '180', 180, 71]);
});

test('a newcomer begins with the same units here as everywhere', () => {
  const { weightHeightService } = open({});
  const units = () => [weightHeightService.getSelectedWeightUnit({}), weightHeightService.getSelectedHeightUnit({})];
  expect(units()).toEqual([0, 0]);
  weightHeightService.initConfig({ isImperial: false });
  expect(units()).toEqual([1, 1]);
  texts._language = 'de';
  weightHeightService.initConfig({ isImperial: true });
  // German pages use metric units even if the setting asks for imperial ones.
  expect(units()).toEqual([1, 1]);
  // Removes the settings again, because they are kept outside this service and would reach the
  // next tests.
  weightHeightService.initConfig();
});

/** Simulates typing into a field, one key after another. */
function typeInto(onInput: (event: Event) => void, keys: string, field = { value: '', selectionEnd: 0 }) {
  const setSelectionRange = (caret: number) => {
    field.selectionEnd = caret;
  };
  const target = Object.assign(field, { setSelectionRange });
  for (const key of keys) {
    // Read anew for each key, because the handler may have changed both text and caret.
    const { selectionEnd, value } = target;
    target.value = value.slice(0, selectionEnd) + key + value.slice(selectionEnd);
    target.selectionEnd = selectionEnd + key.length;
    onInput({ target } as unknown as Event);
  }
  return target;
}

test.each([
  ['٧٢', '72'],
  ['٨٠٫٥', '80.5'],
  ['۷۲', '72'],
  ['７２．５', '72.5'],
])('%s, key by key, is %s', (keys, weight) => {
  const { form } = open({});
  typeInto((event) => form.onWeightInput(event), keys);
  expect(form.weight).toBe(weight);
});

test('a digit put between others stays there, and the next one behind it', () => {
  const { form } = open({});
  // The caret stands between 1 and 5. If it jumped to the end after the 6, the 7 would make 1657
  // instead of 1675.
  const field = typeInto((event) => form.onWeightInput(event), '٦٧', { value: '15', selectionEnd: 1 });
  expect([form.weight, field.selectionEnd]).toEqual(['1675', 3]);
});

test('a word that the keyboard still composes is left alone', () => {
  const { form } = open({});
  const target = { value: '７', selectionEnd: 1 };
  form.onWeightInput({ target, isComposing: true } as unknown as Event);
  expect([target.value, form.weightHeightService.preparedWeight()]).toEqual(['７', 7]);
});

// The part behind the first separator is inches, not a decimal fraction: "5.10" is 5 × 12 + 10 =
// 70, whereas 5.1 feet would be 61.2.
test.each([
  ['5.10', 70],
  ["5'10", 70],
  ['5’10″', 70],
  ['5,10', 70],
  ["5'10.5", 70.5],
])('%s feet are %f inches', (height, inches) => {
  const { form } = open({ heightUnit: 0 });
  typeInto((event) => form.onHeightInput(event), height);
  expect([form.validateMeasures(), form.weightHeightService.preparedHeight()]).toEqual([true, inches]);
});

test.each([
  ['height', "5'10"],
  ['height', '1.78 m'],
  ['weight', '11 st 4'],
  ['weight', '160 lb'],
  ['weight', 'ca. 72'],
  ['weight', "72'5"],
  ['weight', '-72'],
] as const)(
  '%s "%s" is no number in metric units: it is refused beside its field, and stays as it was typed',
  (name, text) => {
    const { form } = open({ weight: 150, weightUnit: 1, height: 70, heightUnit: 1 });
    Object.assign(form, { [name]: text });
    expect([form.validateMeasures(), form.problemWith(name)]).toEqual([false, texts.enterNumericValue]);
    // A refused weight isn't converted when its unit changes. In the rows for height, this call
    // leaves the height alone.
    form.selectImperialWeight(true);
    expect(form[name]).toBe(text);
  },
);

test('empty entries stay empty in the other unit, and nothing is stored', () => {
  const { form } = open({});
  form.selectImperialWeight(true);
  form.selectImperialHeight(true);
  expect([form.weight, form.height, form.heightInches]).toEqual(['', '', '']);
  expect(form.weightHeightService.preparedWeight()).toBeNull();
  expect(form.weightHeightService.preparedHeight()).toBeNull();
});

test('each form keeps its own person, whichever was opened last', () => {
  const { form, weightHeightService } = open({ weight: 100, weightUnit: 0 });
  // The second form takes over the shared service. Reading the getter of the first form afterwards
  // connects that form again.
  new Form(fakeServices({ weightHeightService })).weightHeightService.initWeight({ weight: 200, weightUnit: 0 });
  expect(form.weightHeightService.preparedWeight()).toBe(100);
});

// Limits apply to the whole feet, so "7'1" passes. "0.9" is 9 inches, which is 0.75 feet and too
// little, and the 80 in "1.80" can't be inches.
test.each([
  [0, '1', '', true],
  [0, '7', '', true],
  [0, '0.9', '', false],
  [0, '8', '', false],
  [0, "7'1", '', true],
  [0, '1.80', '', false],
  [0, '5', '-1', false],
  [1, '30', '', true],
  [1, '250', '', true],
  [1, '29', '', false],
  [1, '251', '', false],
  [1, '', '', true],
] as const)('a height in unit %i of "%s" and "%s"', (heightUnit, height, heightInches, isTaken) => {
  const { form } = open({ heightUnit });
  Object.assign(form, { height, heightInches });
  expect([form.validateMeasures(), form.problemWith('height') === '']).toEqual([isTaken, isTaken]);
});
