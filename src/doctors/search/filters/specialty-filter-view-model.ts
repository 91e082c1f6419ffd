import { ViewModel } from '../../../toolkit';
import type { SpecialtyOption } from '../../model/directory-search';
import { ALL, type DoctorSearchFilter } from '../model/search-filter';

interface SpecialtyEvents {
  done: { filter: Required<Pick<DoctorSearchFilter, 'doctorSpecialty'>> };
}

/** View model of the list of specialties, from which the patient chooses one. A choice only triggers `done`, and the
 *  listener decides whether to close the list. */
export class SpecialtyFilterViewModel extends ViewModel<SpecialtyEvents> {
  readonly allSpecialties: (SpecialtyOption & { selected: boolean })[];
  searchText = '';

  constructor({ doctorSpecialty }: DoctorSearchFilter, specialties: SpecialtyOption[]) {
    super();
    this.allSpecialties = specialties.map((specialty) => {
      return { ...specialty, selected: String(specialty.value) === String(doctorSpecialty) };
    });
  }

  get showClear(): boolean {
    return this.allSpecialties.some(({ selected }) => selected);
  }

  /** specialties whose name contains the search text */
  get specialtiesList() {
    const wanted = this.searchText.trim().toLowerCase();
    return this.allSpecialties.filter(({ text }) => text.toLowerCase().includes(wanted));
  }

  choose(doctorSpecialty: SpecialtyOption['value']): void {
    this.trigger('done', { filter: { doctorSpecialty } });
  }

  onClear(): void {
    this.choose(ALL);
  }

  clearSearchText(): void {
    this.searchText = '';
  }
}
