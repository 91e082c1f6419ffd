import type { ThreadMessage } from '../../messages';
import type { PatientProfile } from '../../profile';
import type { SectionModule } from '../../shell/navigation/module-service';
import type { Services } from '../../shell/services';
import type { OutsideCall } from './outside-call';

/** Module for calls in an external video service. */
export interface CallModule extends SectionModule {
  joinCustomCall(message: ThreadMessage, profile: PatientProfile | null, isAudio?: boolean): Promise<boolean>;
  checkDoctorEndedOngoingCall?(messages: ThreadMessage[]): void;
}

declare module '../../shell/navigation/module-registry' {
  interface SectionModules {
    'third-party-video': CallModule;
    /** Optional module that a clinic's script may register. */
    customVideoCalls: CallModule;
  }
}

/** Module for calls in the video rooms of an external service. Its code is
 *  loaded with the first call (lazy loading). */
export class ThirdPartyVideoModule implements CallModule {
  /** Undefined until the first call. */
  call?: Promise<OutsideCall>;

  constructor(private readonly services: Services) {}

  /** Resolves with whether the patient has entered the room. */
  async joinCustomCall(message: ThreadMessage, profile: PatientProfile | null, isAudio?: boolean): Promise<boolean> {
    this.call ??= import('./outside-call').then(({ OutsideCall }) => new OutsideCall(this.services, this));
    this.call.catch(() => {
      this.call = undefined;
    });
    return (await this.call).join(message, profile, isAudio ?? Boolean(message.isAudioCall));
  }

  // Scripts of clinics can replace these two functions.
  onPatientJoined(_appointment?: object, _shareId?: string, _room?: { participantCount: number }): void {}
  onParticipantJoined(_appointment?: object, _shareId?: string, _room?: { participantCount: number }): void {}

  /** Called with the new messages of a conversation. Does nothing, because the room itself reports the end of the
   *  call. */
  checkDoctorEndedOngoingCall(): void {}
}
