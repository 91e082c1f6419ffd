import type { EssentialsViewModel } from '../essentials-view-model';
import type { FieldId } from '../fields';
import type { Entry } from '../lists';

/** Returns a function that gives each field its label and its problem. */
export const describeEntries = (vm: EssentialsViewModel) => (field: FieldId, label: string) => ({
  label: vm.isMarked(field) ? `${label} *` : label,
  problem: vm.problemWith(field),
});

export const toOptions = (list: Entry[] | null) => (list ?? []).map((entry) => ({ text: entry.name, value: entry }));
