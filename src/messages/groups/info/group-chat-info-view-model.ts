/*
 * Holds what the information screen of a group shows and handles its menu. `load` must run first,
 * because muting and leaving read `otherParticipant`. It hands the group to `loadGroupChat`, which
 * derives the displayed fields. Muting goes through the manager, whose changed group passes
 * through `loadGroupChat` again, while leaving only triggers an event for the owner of this view
 * model.
 */
import { config } from '../../../config';
import type { DoctorRecord, Share } from '../../../doctors';
import { texts } from '../../../localization';
import type { Services } from '../../../shell/services';
import { type SheetAction, ViewModel } from '../../../toolkit';
import type { GroupChat } from '../../model/group-chat';
import { type GroupMember, groupMembers, groupTitle } from '../../rules/group-members';
import { groupDetailsOf } from '../../rules/group-thread';
import type { GroupChatManager } from '../group-chat-manager';

/**
 * These ids link the entries of `sheetActions` with the choice in `onSheetSelect`.
 */
const MUTE = '2';
const LEAVE = '3';

/** Members of a group, and the actions to mute or leave it. */
export class GroupChatInfoViewModel extends ViewModel<{ leaveChatEvent: { originalDbThread: Share } }> {
  chatMembers: GroupMember[] = [];
  muted = false;
  isAnonymousChat = false;
  groupChatName = '';
  groupChatHeaderTitle = '';
  groupChatSubtitle = '';
  groupChatData?: GroupChat;
  otherParticipant?: DoctorRecord;
  /**
   * True from the question for confirmation until the request has ended, so a second tap can't
   * start another change.
   */
  isBusy = false;
  readonly #services: Pick<Services, 'reports' | 'user'>;

  constructor(
    services: Pick<Services, 'reports' | 'user'>,
    readonly manager: GroupChatManager,
  ) {
    super();
    this.#services = services;
  }

  /**
   * The text names what a tap will do, so a muted group offers to unmute. Leaving also deletes, so
   * it is missing where deletion is disabled.
   */
  get sheetActions(): SheetAction[] {
    const mute = { id: MUTE, text: this.muted ? texts.unmuteChat : texts.muteChat };
    const leave = { id: LEAVE, text: texts.leaveAndDelete, cssClass: 'alert-text' };
    return config.featuresConfig.disableDeleteData ? [mute] : [mute, leave];
  }

  load(otherParticipant: DoctorRecord): void {
    this.otherParticipant = otherParticipant;
    this.loadGroupChat(otherParticipant.groupChat!);
  }

  /**
   * Replaces the displayed fields together, so they describe the same state of the group.
   * `otherParticipant` stays as it was loaded.
   */
  loadGroupChat(groupChat: GroupChat): void {
    const details = groupDetailsOf(groupChat, this.#services);
    const { subtitle, title } = groupTitle(details);
    this.groupChatData = groupChat;
    this.chatMembers = groupMembers(details, this.#services.user.id);
    this.muted = Boolean(groupChat.isMutedChat);
    this.isAnonymousChat = Boolean(groupChat.isAnonymousChat);
    this.groupChatName = groupChat.groupChatName ?? '';
    this.groupChatHeaderTitle = title;
    this.groupChatSubtitle = subtitle;
  }

  onSheetSelect({ action }: { action: Pick<SheetAction, 'id'> }): void {
    if (action.id === MUTE) void this.onChangeMute();
    if (action.id === LEAVE) this.onLeaveGroupChat();
  }

  async onChangeMute(): Promise<void> {
    if (this.isBusy) return;
    this.isBusy = true;
    // Asks for the opposite of the current state, but `muted` itself changes only with the reply.
    // If the patient declines or the request fails, the result is null and the screen stays as it
    // is.
    const groupChat = await this.manager.toggleMute(this.otherParticipant!.originalShare, !this.muted);
    this.isBusy = false;
    if (groupChat) this.loadGroupChat(groupChat);
  }

  /**
   * Neither asks for confirmation nor removes anything itself.
   */
  onLeaveGroupChat(): void {
    this.trigger('leaveChatEvent', { originalDbThread: this.otherParticipant!.originalDbThread });
  }
}
