import { type AssociatedDoctor, personOf, type Share, type StoredShare } from '../../doctors';
import { parseDate, texts } from '../../localization';
import { serviceNow } from '../../shell/requests/service-clock';
import type { Services } from '../../shell/services';
import { appointmentEnds, completeAppointments } from '../appointments/thread-appointments';
import type { ThreadRecord } from '../model/thread-record';
import { allowsNewMessage } from '../rules/allow-new-message';
import { completeGroupThread } from '../rules/group-thread';

type Needs = Pick<
  Services,
  | 'activeProfileService'
  | 'consultationTimeChecker'
  | 'doctorService'
  | 'featureParts'
  | 'priceService'
  | 'profileService'
  | 'reports'
  | 'shareService'
  | 'user'
>;

/** Creates conversations from the patient's shares (connections with doctors). */
export class ShareThreadService {
  /** Version of the list of shares from which the conversations were created. */
  #version?: string;
  /** Names of family members by id. If members have the same name, their year of birth is added, for example "Leo
   *  Jensen (2015)". If all names differ, the map is empty, and the names are shown as they are. */
  #names = new Map<string, string>();

  constructor(private readonly services: Needs) {}

  /** Resolves with all conversations. A share with unexpected data is left out, so that the others can still be
   *  shown. */
  async readThreads(): Promise<ThreadRecord[]> {
    const { doctorService, reports, shareService } = this.services;
    const shares = await shareService.getShares();
    this.#version = shareService.version;
    await this.#readNames(shares).catch((error) => reports.trackError(error));
    return shares.flatMap((share) => {
      try {
        return doctorService.isDoctorThread(share) ? [this.prepareThread(share)] : [];
      } catch (error) {
        reports.trackError(`The conversation ${share._id} can't be shown: ${error}`);
        return [];
      }
    });
  }

  /** Reason why the conversations couldn't be loaded. */
  get problem(): string | undefined {
    return this.services.shareService.problem;
  }

  /** True if the last attempt to load the list has failed, so newer messages may be missing. */
  get isBehind(): boolean {
    return this.services.shareService.isBehind;
  }

  /** Returns whether a conversation is shown in the list. A request to a particular doctor isn't shown if the doctor
   *  hasn't answered it or has declined it. */
  isListed({ originalShare }: ThreadRecord): boolean {
    return this.services.doctorService.isDoctorThread(originalShare);
  }

  /** Returns whether the conversations are up to date. They aren't if another feature has loaded newer shares. */
  areThreadsValid(): boolean {
    const { shareService } = this.services;
    return shareService.sharesValid() && shareService.version === this.#version;
  }

  getUnreadMessagesCount(threads: Pick<ThreadRecord, 'unreadMessages'>[]): number {
    return threads.reduce((count, { unreadMessages }) => count + unreadMessages, 0);
  }

  getKey(owner?: { shareId?: string | null }): string {
    return owner?.shareId ? String(owner.shareId) : '';
  }

  async refreshThread(shareId: string): Promise<ThreadRecord> {
    return this.prepareThread(await this.services.shareService.readShare(shareId));
  }

  addDbThread(share: StoredShare): ThreadRecord {
    return this.prepareThread(this.services.shareService.addShare(share));
  }

  removeThread({ _id }: { _id?: string }): Promise<void> {
    return this.services.shareService.deleteShare(_id!);
  }

  /** Changes fields in the cached record of a conversation, such as the number of unread messages. */
  updatedCachedThread({ shareId }: { shareId?: string | null }, fields: Partial<AssociatedDoctor>): void {
    this.services.shareService.updateCachedDoctor(shareId!, fields);
  }

  /** Creates a conversation from a share. Without an id, the share stands for a doctor to whom the patient hasn't
   *  written yet. */
  prepareThread(share: Share): ThreadRecord {
    const doctor = this.services.doctorService.prepareDoctorDetails(share);
    if (!doctor) throw new Error('a connection without a doctor');
    const { associatedDoctor } = share;
    const isDoctor = Boolean(doctor.doctorId);
    const thread: ThreadRecord = {
      _id: share._id,
      shareId: share._id,
      threadKey: this.getKey({ shareId: share._id }),
      isPrivateChat: true,
      doctorId: associatedDoctor?.doctorId,
      isVemoraRequest: share.isVemoraRequest,
      requestStatus: share.requestStatus,
      otherParticipant: doctor,
      otherName: isDoctor ? doctor.displayName : requestName(share),
      specialtyText: isDoctor ? doctor.specialtyText : '',
      otherInitials: isDoctor ? doctor.initials : '',
      otherPic: doctor.profilePic,
      doctorParentHospitalName: doctor.parentHospitalName,
      patientInitials: doctor.patientInitials,
      patientName: this.#names.get(personOf(share, this.services)) ?? nameOf(share),
      allowNewMessage: allowsNewMessage(share, doctor),
      unreadMessages: associatedDoctor?.unreadMessages ?? 0,
      lastMessageText: share.waitPaymentCase ? texts.threadPendingPayment : (associatedDoctor?.lastMessageText ?? ''),
      lastMessageDate: parseDate(associatedDoctor?.lastMessageDate),
      dateCreated: parseDate(share.dateCreated),
      originalShare: share,
    };
    completeAppointments(thread, this.services);
    if (thread.hasCurrentVideoApt || share.customConnection?.withoutPrepayment) doctor.isPendingPrepayment = false;
    completeGroupThread(thread, this.services);
    thread.validUntil = this.#nextEnd(thread);
    return thread;
  }

  async #readNames(shares: Share[]): Promise<void> {
    const people = new Map(shares.map((share) => [personOf(share, this.services), nameOf(share)]));
    this.#names = new Map();
    const { activeProfileService } = this.services;
    // Doesn't wait for the family on the first visit, because the list of conversations would appear later.
    if (new Set(people.values()).size === people.size || !activeProfileService.isFamilyKnown()) return;
    await this.services.featureParts.ready('profile');
    const family = await this.services.profileService.getAllFamilyMembers();
    this.#names = new Map(family.map(({ _id, displayName }) => [_id, displayName]));
  }

  #nextEnd(thread: ThreadRecord): number | undefined {
    const { consultationTimeChecker, user } = this.services;
    return [...appointmentEnds(thread, { user }), ...consultationTimeChecker.getEnds(thread.otherParticipant)]
      .filter((end) => end > serviceNow())
      .sort((a, b) => a - b)[0];
  }
}

const nameOf = ({ firstName = '', lastName = '' }: Share): string => `${firstName} ${lastName}`.trim();

/** Returns the name of a conversation whose doctor isn't known yet. */
function requestName({ isCustomRequest, isVemoraRequest, requestData }: Share): string {
  if (isVemoraRequest) return texts.requestingDoctorMessage;
  return (isCustomRequest && requestData?.requestName) || texts.unnamedDoctor;
}
