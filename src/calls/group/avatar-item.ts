import type { PreparedParticipant } from '../../messages';
import { ObservableObject } from '../../toolkit';

/** A level above it is somebody who speaks. */
export const SPEAKING = 0.01;

/** One of the others as the screen shows them. */
export class AvatarItem extends ObservableObject {
  readonly peerId: string;
  readonly name: string;
  readonly initials: string;
  /** empty: no picture */
  readonly avatarId: string;
  /** what they say */
  audioStream?: MediaStream = undefined;
  audioLevel = 0;
  /** when the level was read */
  audioLevelTimestamp = 0;
  /** Their microphone is off. */
  audioMuted = false;
  /** Their camera is off. */
  videoMuted = false;
  /** Their picture should be there, and stands still. */
  videoLost = false;
  /** The user wants to see them large. */
  selected = false;
  /** They are in the call. */
  visible = false;

  constructor({ participantId, participantDetails: { name, initials, avatarId } }: PreparedParticipant) {
    super();
    this.peerId = participantId;
    this.name = name;
    this.initials = initials;
    this.avatarId = avatarId;
  }

  get voice(): boolean {
    return this.audioLevel > SPEAKING;
  }

  show(isVisible: boolean): void {
    this.visible = isVisible;
    if (!isVisible) this.selected = false;
  }
}
