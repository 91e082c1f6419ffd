/*
 * Adds to a conversation what is special about groups. The constructor listens for requests to see
 * the other participant and opens the group's information if the conversation is a group.
 * `onThread` derives the header from the thread's record and stores it in the view model, and
 * `onCard` marks single messages as anonymous. The results live in the view model and the cards,
 * not in this class.
 */
import { toRaw } from 'vue';
import { texts } from '../../localization';
import type { Services } from '../../shell/services';
import type { PatientThreadViewModel } from '../conversation/patient-thread-view-model';
import type { Avatar } from '../model/group-chat';
import type { PreparedMessage } from '../model/prepared-message';
import type { ThreadPart } from '../model/thread-part';
import type { ThreadRecord } from '../model/thread-record';
import { checkIsGroupChat, getMe } from '../rules/group-chat';
import { VISIBLE_COUNT } from '../rules/group-details';
import { showChatInfo } from './info/show-chat-info';

interface GroupChatUI {
  showHeader: true;
  otherAvatars: Avatar[];
  chatName: string;
  isAnonymousChat: boolean;
  /** The user's own name in the group, followed by "(you)". */
  myName?: string;
}

/**
 * Extends the type of the conversation's parts, so that `groupChatUI` can be assigned to the view
 * model below.
 */
declare module '../conversation/patient-thread-view-model' {
  interface ThreadParts {
    groupChats: GroupChats;
    /** Undefined if the conversation isn't a group. */
    groupChatUI?: GroupChatUI;
  }
}

/** Part of a conversation that only groups need: names and pictures of the members, who can be anonymous. */
export class GroupChats implements ThreadPart {
  constructor(
    private readonly viewModel: PatientThreadViewModel,
    private readonly services: Services,
  ) {
    viewModel.bind('otherParticipantInfo', ({ otherParticipant }) => {
      if (checkIsGroupChat(otherParticipant.originalDbThread, services.user.id))
        showChatInfo(services, toRaw(otherParticipant));
    });
  }

  onThread({ groupChatDetails: group, isPrivateChat }: ThreadRecord): void {
    if (isPrivateChat || !group) return;
    // Counts the members without a picture of their own, leaving out the user. If `VISIBLE_COUNT`
    // were 3, a group of 6 would give 6 - 1 - 3 = 2 and a last avatar "+2". At 0 or below, no such
    // avatar is added.
    const hidden = group.participants.length - 1 - VISIBLE_COUNT;
    // If the user isn't found among the participants, `myName` is left out.
    const me = getMe(group.participants, this.services.user.id);
    this.viewModel.groupChatUI = {
      showHeader: true,
      otherAvatars: hidden > 0 ? [...group.otherAvatars, { initials: `+${hidden}` }] : group.otherAvatars,
      chatName: group.chatName,
      isAnonymousChat: Boolean(group.isAnonymousChat),
      ...(me && { myName: `${me.participantDetails.name} (${texts.you})` }),
    };
  }

  /**
   * Reads the group from the view model's thread, so a card that arrives without a thread stays
   * unchanged.
   */
  onCard(card: PreparedMessage): void {
    const group = this.viewModel.thread?.groupChatDetails;
    if (!group?.groupChatId || !group.isAnonymousChat || !card.isTheirs) return;
    // Doctors keep their names even in an anonymous group. A message without a known sender counts
    // as anonymous.
    card.isAnonymous = !card.originalMessage.messageSender?.isDoctor;
  }
}
