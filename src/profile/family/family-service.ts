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
  /** people inside the patient's account */
  subAccounts?: FamilyMember[];
  /** people with their own */
  individualAccounts?: RelatedProfile[];
}

export interface Invitation {
  relationship: Relationship;
  birthDate: BirthDate | null;
  relatedProfileEmail: string;
}

/** The service answers the record of the account holder, or of the member from whose records a change came. */
interface Answer {
  /** missing when only the list of the family says that the change was made */
  profile?: PatientProfile;
  /** whom that list has then */
  added?: FamilyMember;
}

/** An invitation that nobody has accepted takes nothing along. */
function lossOf(row: MemberRow | RelatedRow): string {
  if (!('relatedProfileId' in row)) return texts.deletedWithMember;
  return row.isAccepted ? texts.ownAccountStays : '';
}

/** Opens the screens of the family and makes its changes. It keeps no records: members stand in the patient's profile. */
export class FamilyService extends RawService {
  static readonly makeFamilyMemberFromObj = makeFamilyMemberFromObj;
  /** Counts reads and changes: what was read before a change is no news after it. */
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

  /** Something may have changed: the list stays as it is when nobody tells. */
  followFamily(): void {
    this.refreshFamilyView().catch((error) => this.services.reports.trackError(error));
  }

  /** A new member without `source`. `onSaved` learns what was saved before the form closes. */
  showAddEditFamilyMember(
    source?: Partial<FamilyMember> | PatientProfile,
    onSaved?: (member: FamilyMember) => void,
    focusElementId?: string,
  ): void {
    this.services.viewService.navigateToView(FamilyViews.addEditMember, async () => {
      const { FamilyMemberEditViewModel } = await import('./edit/family-member-edit-view-model');
      // The family's list may be older. Without a line it has to do: what isn't changed isn't stored either.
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

  /** As the service has them now, with all that their own record says: the family's list only copies it at times. Nothing for
   *  somebody who has left the family. */
  async readMember(id: string): Promise<FamilyMember | undefined> {
    const [{ subAccounts = [] }, [record]] = await Promise.all([
      this.#read(),
      serverOf(id, this.services).profile.getAll(),
    ]);
    const member = subAccounts.find(({ _id }) => _id === id);
    return member && makeFamilyMemberFromObj({ ...member, ...record, _id: id });
  }

  /** Rejects with what the user may read. The service takes members as a whole. `form`: see `RecordSender`. */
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

  /** Asks first. Answers whether the person has left the family. */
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

  /** Whoever is no longer in the family counts as removed: the answer may have got lost, or another device was quicker. */
  async #remove(path: OwnOperation, body: object, isIn: (family: Family) => boolean): Promise<{ success: boolean }> {
    const { dialogs, loadingTool } = this.services;
    const removing = this.#post(path, body).catch(async (error): Promise<Answer> => {
      const family = await this.#read().catch(() => undefined);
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
    // The change is made, and the list shows what is known of it, whether or not this succeeds.
    this.followFamily();
    if (profile?.familyMembers) this.#list?.show(profile.familyMembers);
    if (profile) profileService.updateProfileObject(profile);
    // Their conversations have their names, and end with them.
    void pageLife.catchUp();
  }
}
