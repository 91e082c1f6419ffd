import type { PreparedParticipant } from '../../messages';
import { AvatarItem } from '../group/avatar-item';
import { GroupCallPeer } from '../group/group-call-peer';
import { FakeStream, FakeTrack } from './fake-peer';

/** Fake track with a given id, so that a test can recognize it. */
export const fakeTrack = (kind: 'audio' | 'video', id: string, muted = false) =>
  Object.assign(new FakeTrack(kind), { id, muted }) as unknown as MediaStreamTrack & { muted: boolean };

export const fakeStream = (...tracks: MediaStreamTrack[]) =>
  new FakeStream(tracks as unknown as FakeTrack[]) as unknown as MediaStream;

/**
 * The id also serves as initials, so `fakePeer('A')` belongs to "Dr. A".
 */
const fakeParticipant = (participantId: string): PreparedParticipant => ({
  participantId,
  participantDetails: { name: `Dr. ${participantId}`, initials: participantId, avatarId: '' },
});

export const fakePeer = (peerId: string): GroupCallPeer =>
  new GroupCallPeer(peerId, new AvatarItem(fakeParticipant(peerId)));
