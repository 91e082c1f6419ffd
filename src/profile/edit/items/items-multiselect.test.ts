/*
 * Takes one picker through searching, toggling and leaving, with a code list in the shared
 * `nomenclature` whose values are array positions, not places in the sorted `items`.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { nomenclature, texts } from '../../../localization';
import { homeTable } from '../../../localization/texts/tables';
import { fakeServices } from '../../../shell/fake-services';
import { ItemsMultiselectViewModel } from './items-multiselect-view-model';

beforeEach(() => {
  Object.assign(texts, homeTable('en'), { _language: 'en' });
  const list = ['Zinc (mg', 'Apples*', 'Mint'].map((text, value) => ({ text, value }));
  Object.assign(nomenclature, { tastes: list });
});

test('a search takes every character as it is, and the values come back in the order of choice', () => {
  const onUpdate = vi.fn();
  const picker = new ItemsMultiselectViewModel(fakeServices({}), {
    itemsName: 'tastes',
    profileItems: [2, 99, 0],
    onUpdate,
  });
  const found = (text: string) => {
    picker.searchText = text;
    return picker.items.map((item) => item.text);
  };
  expect([found('(M'), found('*'), found('')]).toEqual([['Zinc (mg'], ['Apples*'], ['Apples*', 'Mint', 'Zinc (mg']]);
  // The last search was empty, so index 1 is Mint in the full sorted list.
  const mint = picker.items[1]!;
  // Clearing Mint and choosing it again moves it to the end: [2, 0] becomes [0], then [0, 2]. The
  // unlisted 99 was dropped in the constructor.
  picker.toggle(mint);
  picker.toggle(mint);
  picker.onNavigateBack();
  expect(onUpdate).toHaveBeenCalledWith([0, 2]);
});
