import type { EssentialsViewModel } from '../essentials-view-model';
import type { FieldId } from '../fields';
import type { Entry } from '../lists';

/** Returns a function that returns the props of a field: its label and its error message. */
export const describeEntries = (vm: EssentialsViewModel) => (field: FieldId, label: string) => ({
  label: vm.isMarked(field) ? `${label} *` : label,
  problem: vm.problemWith(field),
});

export const toOptions = (list: Entry[] | null) => (list ?? []).map((entry) => ({ text: entry.name, value: entry }));
