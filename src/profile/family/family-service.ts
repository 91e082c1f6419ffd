import { format, texts } from '../../localization';
import { takeEarlierTry } from '../../shell/requests/earlier-try';
import type { OwnOperation } from '../../shell/requests/operations';
import { conflictError } from '../../shell/requests/request-error';
import { serverOf } from '../../shell/requests/server-of';
import type { Services } from '../../shell/services';
import { isHidden } from '../../shell/user/is-hidden';
import { RawService } from '../../toolkit';
import type { BirthDate, FamilyMember, PatientProfile, RelatedProfile, Relationship } from '..';
import { FamilyViewModel } from './list/family-view-model';
import { type MemberRow, makeFamilyMemberFromObj, type RelatedRow } from './relatives';
import { FamilyViews } from './views';

declare module '../../shell/services' {
  interface Services {
    familyService: FamilyService;
  }
}

export interface Family {
  /** family members inside the patient's account */
  subAccounts?: FamilyMember[];
  /** relatives with an account of their own */
  individualAccounts?: RelatedProfile[];
}

export interface Invitation {
  relationship: Relationship;
  birthDate: BirthDate | null;
  relatedProfileEmail: string;
}

/** Response of the service to a change of the family. */
interface Answer {
  /** Profile with the changed family. Missing if the response was lost, but the service had made the change. */
  profile?: PatientProfile;
  /** the new member; set only if the response was lost and the member was then found in the family's list */
  added?: FamilyMember;
}

/** Returns the end of the question in `remove`: what happens to the person's data. */
function lossOf(row: MemberRow | RelatedRow): string {
  if (!('relatedProfileId' in row)) return texts.deletedWithMember;
  return row.isAccepted ? texts.ownAccountStays : '';
}

/** Opens the screens of the family and sends changes. It stores no members itself, because they are part of the
 *  patient's profile. */
export class FamilyService extends RawService {
  static readonly makeFamilyMemberFromObj = makeFamilyMemberFromObj;
  /** Counter of the reads of the family. Only the result of the latest read is shown, because the family may have
   *  changed since an earlier one. */
  #turn = 0;

  constructor(private readonly services: Services) {
    super();
  }

  navigateToFamily(): void {
    const { viewService } = this.services;
    const viewModel = new FamilyViewModel(this.services);
    viewService.navigateToView(FamilyViews.details, viewModel);
    viewService.showLoading(FamilyViews.details, viewModel.load(), 'list');
  }

  async refreshFamilyView(): Promise<void> {
    const turn = ++this.#turn;
    const { subAccounts, individualAccounts } = isHidden(this.services.user, 'family') ? {} : await this.#read();
    if (turn === this.#turn) this.#list?.show(subAccounts ?? [], individualAccounts ?? []);
  }

  /** Reads the family again, because it may have changed. If that fails, the list stays as it is. */
  followFamily(): void {
    this.refreshFamilyView().catch((error) => this.services.reports.trackError(error));
  }

  /** Opens the form for a family member, or for a new one if `source` is missing. `onSaved` is called with the saved
   *  member before the form closes. */
  showAddEditFamilyMember(
    source?: Partial<FamilyMember> | PatientProfile,
    onSaved?: (member: FamilyMember) => void,
    focusElementId?: string,
  ): void {
    this.services.viewService.navigateToView(FamilyViews.addEditMember, async () => {
      const { FamilyMemberEditViewModel } = await import('./edit/family-member-edit-view-model');
      // If the read fails, the form uses `source`: outdated fields do no harm, because only changed fields are saved.
      const stored = source?._id ? await this.readMember(source._id).catch(() => undefined) : undefined;
      const member = stored ?? makeFamilyMemberFromObj(source ?? {});
      const form = new FamilyMemberEditViewModel(this.services, member, onSaved);
      if (focusElementId) form.focusElementId = focusElementId;
      await form.load();
      return form;
    });
  }

  _showNestedMember(row: MemberRow): void {
    this.services.viewService.navigateToView(FamilyViews.nestedMember, async () => {
      const { NestedMemberViewModel } = await import('./details/nested-member-view-model');
      return new NestedMemberViewModel(this.services, row);
    });
  }

  _showIndividualMember(row: RelatedRow): void {
    this.services.viewService.navigateToView(FamilyViews.individualMember, async () => {
      const { RelatedProfileViewModel } = await import('./details/related-profile-view-model');
      return new RelatedProfileViewModel(this.services, row);
    });
  }

  /** Resolves with a member's latest data, or with undefined if the member has left the family. */
  async readMember(id: string): Promise<FamilyMember | undefined> {
    const [{ subAccounts = [] }, [record]] = await Promise.all([
      this.#read(),
      serverOf(id, this.services).profile.getAll(),
    ]);
    const member = subAccounts.find(({ _id }) => _id === id);
    // The member's own record can be newer than the family's list.
    return member && makeFamilyMemberFromObj({ ...member, ...record, _id: id });
  }

  /** Saves all fields of a family member, or adds the member if there is no `_id` yet. `form` is an object that stands
   *  for the opened form. If the user sends that form a second time, for example after a lost response, the member
   *  isn't added twice. */
  async _saveFamilyMember({ _id, ...fields }: FamilyMember, form?: object): Promise<void> {
    if (_id) {
      await this.#save(this.#edit({ _id, ...fields }));
      return;
    }
    const identity = ({ birthDate, firstName, lastName }: Omit<FamilyMember, '_id'>) =>
      JSON.stringify([firstName, lastName, birthDate?.year, birthDate?.month, birthDate?.day]);
    const adding = this.services.recordSender.send<Family, Answer>({
      what: ['family member', identity(fields)],
      form,
      before: async () => {
        const family = await this.#read();
        if (family.subAccounts?.some((member) => identity(member) === identity(fields)))
          throw conflictError(texts.alreadyInList);
        return family;
      },
      send: () => this.#post('addFamilyMember', fields),
      find: async ({ subAccounts: known = [] }) => {
        const { subAccounts = [] } = await this.#read();
        const isKnown = (member: FamilyMember) => known.some(({ _id }) => _id === member._id);
        const added = subAccounts.find((member) => !isKnown(member) && identity(member) === identity(fields));
        return added && { added };
      },
      correct: ({ added }) => this.#post('editFamilyMember', { ...fields, _id: added!._id }),
    });
    await this.#save(adding);
  }

  #edit(member: FamilyMember): Promise<Answer> {
    const inOrder = (one: Partial<FamilyMember>) => JSON.stringify(makeFamilyMemberFromObj(one));
    return this.services.recordSender.change<Answer>({
      about: member._id!,
      what: member,
      send: () => this.#post('editFamilyMember', member),
      find: async () => (inOrder((await this.readMember(member._id!)) ?? {}) === inOrder(member) ? {} : undefined),
    });
  }

  async _saveRelatedProfile({ birthDate, ...invitation }: Invitation): Promise<void> {
    const invited = ({ individualAccounts = [] }: Family) =>
      individualAccounts.filter(({ invitation: { email } }) => email === invitation.relatedProfileEmail).length;
    const inviting = this.services.recordSender.send({
      what: ['invitation', invitation.relatedProfileEmail],
      before: () => this.#read(),
      send: () => this.#post('addRelatedProfile', { ...invitation, precreationData: birthDate ? { birthDate } : {} }),
      find: async (known): Promise<Answer | undefined> =>
        invited(await this.#read()) > invited(known) ? {} : undefined,
      fixed: [invitation.relationship, birthDate],
    });
    await this.#save(inviting);
  }

  /** Asks for a confirmation, and removes a person from the family. Resolves with true if the person was removed. */
  async remove(row: MemberRow | RelatedRow): Promise<boolean> {
    const question = format(texts.deleteFamilyMember, row.fullName || texts.anonymous);
    if (!(await this.services.dialogs.showConfirm(question + lossOf(row)))) return false;
    const { success } = await ('relatedProfileId' in row
      ? this._removeRelatedProfile(row)
      : this._removeFamilyMember(row));
    if (success) this.#list?.leaveOut(row);
    return success;
  }

  _removeFamilyMember({ _id }: MemberRow): Promise<{ success: boolean }> {
    const isIn = ({ subAccounts = [] }: Family) => subAccounts.some((member) => member._id === _id);
    return this.#remove('removeFamilyMember', { _id }, isIn);
  }

  _removeRelatedProfile({
    isAccepted,
    relatedProfileId: userId,
    invitation,
  }: RelatedRow): Promise<{ success: boolean }> {
    const { email } = invitation;
    const isIn = ({ individualAccounts = [] }: Family) =>
      individualAccounts.some((relative) => relative.invitation.email === email);
    return this.#remove('removeRelatedProfile', { profile: { isAccepted, userId, email } }, isIn);
  }

  async sendInvitationAgain(email: string): Promise<void> {
    const { loadingTool, requests } = this.services;
    await loadingTool.guardSlowSave(requests.postJSON('sendInvitationEmail', { email }), texts.sending);
  }

  get #list(): FamilyViewModel | undefined {
    return this.services.viewService.getViewModel(FamilyViews.details);
  }

  #read(): Promise<Family> {
    return this.services.requests.getJSON('getFamilyMembers');
  }

  #post(path: OwnOperation, body: object): Promise<Answer> {
    return this.services.requests.postJSON(path, body);
  }

  async #save(saving: Promise<Answer>): Promise<void> {
    this.#take(await takeEarlierTry(this.services.loadingTool.guardSlowSave(saving), this.services));
  }

  async #remove(path: OwnOperation, body: object, isIn: (family: Family) => boolean): Promise<{ success: boolean }> {
    const { dialogs, loadingTool } = this.services;
    const removing = this.#post(path, body).catch(async (error): Promise<Answer> => {
      const family = await this.#read().catch(() => undefined);
      // If the person isn't in the family any more, the removal counts as successful.
      if (!family || isIn(family)) throw error;
      return {};
    });
    try {
      this.#take(await loadingTool.guardSlowDelete(removing));
      return { success: true };
    } catch (error) {
      void dialogs.showMessage(error);
      return { success: false };
    }
  }

  #take({ profile }: Answer): void {
    const { pageLife, profileService } = this.services;
    // Reads the family again. Until the read has succeeded, the list shows the members from the response.
    this.followFamily();
    if (profile?.familyMembers) this.#list?.show(profile.familyMembers);
    if (profile) profileService.updateProfileObject(profile);
    // Conversations show the members' names, and are deleted when their member is removed. So the page's data is read
    // again.
    void pageLife.catchUp();
  }
}
