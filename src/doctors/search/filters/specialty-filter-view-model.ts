import { ViewModel } from '../../../toolkit';
import type { SpecialtyOption } from '../../model/directory-search';
import { ALL, type DoctorSearchFilter } from '../model/search-filter';

interface SpecialtyEvents {
  done: { filter: Required<Pick<DoctorSearchFilter, 'doctorSpecialty'>> };
}

/** All specialties of a country to choose one from. Whoever opened it closes it. */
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

  /** those whose name contains what was typed */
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
