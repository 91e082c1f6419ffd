import { texts } from '../../../localization';
import type { Services } from '../../../shell/services';
import { ViewModel } from '../../../toolkit';
import type { FamilyMember, RelatedProfile } from '../../model/family';
import { distinctNames } from '../../rules/names';
import { type MemberRow, memberRow, type RelatedRow, relatedRow } from '../relatives';

/** View model of the list with all relatives, in the order of the service. */
export class FamilyViewModel extends ViewModel {
  familyMembers: MemberRow[] = [];
  relatedProfiles: RelatedRow[] = [];
  dataLoaded = false;
  /** true if the patient can invite relatives to join the family with an account of their own */
  enableRelatedAccounts = false;

  constructor(private readonly services: Pick<Services, 'appState' | 'familyService' | 'user'>) {
    super();
    // A relative may have accepted an invitation while the application was in the background.
    this.track(() => services.appState.bind('running', () => services.familyService.followFamily()));
  }

  get isEmpty(): boolean {
    return !this.familyMembers.length && !this.relatedProfiles.length;
  }

  get description(): string {
    return this.enableRelatedAccounts ? texts.accountForRelatedMembers : texts.accountForFamilyMembers;
  }

  async load(): Promise<void> {
    const { familyService, user } = this.services;
    this.enableRelatedAccounts = Boolean(await user.getFeatureFlag('enableRelatedAccounts'));
    await familyService.refreshFamilyView();
  }

  /** Shows the members of the family. `relatives`: persons with an account of their own. Without this argument, their
   *  rows stay unchanged. */
  show(members: FamilyMember[], relatives?: RelatedProfile[]): void {
    const rows = members.map(memberRow);
    const names = distinctNames(rows.map(({ birthDate, fullName }) => ({ name: fullName, birthDate })));
    this.familyMembers = rows.map((row, index) => ({ ...row, fullName: names[index]! }));
    if (!relatives) return;
    this.relatedProfiles = relatives.map(relatedRow);
    this.dataLoaded = true;
  }

  leaveOut(row: MemberRow | RelatedRow): void {
    if ('relatedProfileId' in row) {
      const isOther = ({ invitation }: RelatedRow) => invitation.email !== row.invitation.email;
      this.relatedProfiles = this.relatedProfiles.filter(isOther);
    } else this.familyMembers = this.familyMembers.filter(({ _id }) => _id !== row._id);
  }

  add(): void {
    this.services.familyService.showAddEditFamilyMember();
  }

  open(row: MemberRow | RelatedRow): void {
    const { familyService } = this.services;
    if ('relatedProfileId' in row) familyService._showIndividualMember(row);
    else familyService._showNestedMember(row);
  }

  async remove(row: MemberRow | RelatedRow): Promise<void> {
    await this.services.familyService.remove(row);
  }
}
