import type { PreparedParticipant } from '../../messages';
import { AvatarItem } from './avatar-item';
import { GroupCallPeer } from './group-call-peer';

/** A track as far as calls look at it, for tests. */
export const fakeTrack = (kind: 'audio' | 'video', id: string, muted = false) =>
  Object.assign(new EventTarget(), {
    ...{ kind, id, muted, enabled: true, readyState: 'live' },
    stop(this: { readyState: string }) {
      this.readyState = 'ended';
    },
  }) as unknown as MediaStreamTrack & { muted: boolean };

export const fakeStream = (...tracks: MediaStreamTrack[]) =>
  ({
    getTracks: () => tracks,
    getAudioTracks: () => tracks.filter(({ kind }) => kind === 'audio'),
    getVideoTracks: () => tracks.filter(({ kind }) => kind === 'video'),
  }) as unknown as MediaStream;

export const fakeParticipant = (participantId: string): PreparedParticipant => ({
  participantId,
  participantDetails: { name: `Dr. ${participantId}`, initials: participantId, avatarId: '' },
});

export const fakePeer = (peerId: string): GroupCallPeer =>
  new GroupCallPeer(peerId, new AvatarItem(fakeParticipant(peerId)));
