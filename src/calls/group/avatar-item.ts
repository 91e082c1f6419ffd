import type { PreparedParticipant } from '../../messages';
import { ObservableObject } from '../../toolkit';

/** Audio level (0 to 1) above which a participant counts as speaking. */
export const SPEAKING = 0.01;

/** Another participant of the call, with all that the screen shows of them. */
export class AvatarItem extends ObservableObject {
  readonly peerId: string;
  readonly name: string;
  readonly initials: string;
  /** Id of the profile picture; empty without one. */
  readonly avatarId: string;
  /** Stream with the participant's sound. */
  audioStream?: MediaStream = undefined;
  audioLevel = 0;
  /** Time at which `audioLevel` was measured. */
  audioLevelTimestamp = 0;
  /** True if the participant's microphone is off. */
  audioMuted = false;
  /** True if the participant's camera is off. */
  videoMuted = false;
  /** True if video is expected, but no new frame has arrived for some seconds. */
  videoLost = false;
  /** True if the user has chosen this participant for the large video. */
  selected = false;
  /** True if the participant is connected to the call. */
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
