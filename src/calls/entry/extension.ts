/*
 * Connects calls to conversations: it creates a receiver for a conversation's view model, and
 * names the cards for messages that start a call or allow joining one.
 */
import type { ThreadExtension } from '../../messages';
import { isCallStart } from '../model/call-message';
import type { CallMembers } from './call-members';
import CallCard from './cards/CallCard.vue';
import JoinCallCard from './cards/JoinCallCard.vue';
import { VideoCallReceiver } from './video-call-receiver';

/**
 * Merges into the existing interface for the type checker only, and adds nothing at run time.
 */
declare module '../../messages/conversation/patient-thread-view-model' {
  interface ThreadParts extends CallMembers {
    videoCallReceiver: VideoCallReceiver;
  }
}

export const videoCallReceiver: ThreadExtension = {
  create: (viewModel, services) => new VideoCallReceiver(viewModel, services),
  cards: [
    { fits: ({ allowJoinCall }) => Boolean(allowJoinCall), component: JoinCallCard },
    { fits: ({ originalMessage }) => isCallStart(originalMessage), component: CallCard },
  ],
};
