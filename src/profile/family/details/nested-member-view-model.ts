/*
 * Supplies the details screen of a family member with its facts and actions. The facts are
 * computed from `profile`, which is replaced after an edit, so they follow the saved data. Editing
 * and removing are left to the family service.
 */
import { calendar, format, formatDate, nomenclature, scheduledDatesHelper, texts } from '../../../localization';
import type { Services } from '../../../shell/services';
import { plainCopy, type SheetAction, ViewModel } from '../../../toolkit';
import { ageOf, unbroken } from '../../home/person-facts';
import type { BirthDate } from '../../model/person';
import { type MemberRow, memberRow } from '../relatives';

/** Returns a birth date with the age, which is "< 1" for babies. */
export function birthDateText(birthDate: Partial<BirthDate> | null, now = calendar.now()): string {
  const { day, month, year } = birthDate ?? {};
  // An incomplete date counts as none: a year without a month or day gives the "not set" text.
  if (!day || !month || !year) return texts.notSet;
  // Date counts months from 0, so a stored month of 5 becomes 4, which is May.
  const date = formatDate(new Date(year, month - 1, day), scheduledDatesHelper.FORMAT1);
  const age = ageOf({ birthDate: { day, month, year } }, now) ?? 0;
  // Ages 0 and 1 both take the singular: 0 gives "< 1" with it, 1 gives "1", and 2 is the first to
  // take the plural.
  const years = age > 1 ? `${age} ${texts.agePlural}` : `${age < 1 ? '< 1' : age} ${texts.ageSingular}`;
  return format('{0} ({1})', unbroken(date), unbroken(years));
}

/** View model of a family member whose data belongs to the patient's own account. */
export class NestedMemberViewModel extends ViewModel {
  profile: MemberRow;

  constructor(
    private readonly services: Pick<Services, 'familyService' | 'viewService'>,
    profile: MemberRow,
  ) {
    super();
    this.profile = profile;
  }

  get memberActions(): SheetAction[] {
    return [
      { id: 'edit', text: texts.edit, callback: () => this.edit() },
      { id: 'delete', text: texts.delete, cssClass: 'alert-text', callback: () => void this.remove() },
    ];
  }

  get facts() {
    const { birthDate, patientPhone, personalEmail, sex } = this.profile;
    const { code, phoneNumber } = patientPhone ?? {};
    return [
      { label: texts.dateOfBirth, text: birthDateText(birthDate) },
      { label: texts.gender, text: nomenclature.getText('sex', sex, texts.notSet) },
      { label: texts.email, text: personalEmail || texts.notSet },
      { label: texts.phoneNumberLabel, text: code && phoneNumber ? `+${code} ${phoneNumber}` : texts.notSet },
    ];
  }

  edit(): void {
    this.services.familyService.showAddEditFamilyMember(plainCopy(this.profile), (member) => {
      // The callback's values win over the old row, and fields that it doesn't contain are kept.
      this.profile = memberRow({ ...this.profile, ...member });
    });
  }

  async remove(): Promise<void> {
    const { familyService, viewService } = this.services;
    // The screen stays open unless the service reports that the member was removed.
    if (await familyService.remove(plainCopy(this.profile))) viewService.leave(this);
  }
}
