import type { ThreadMessage } from '../../messages';
import type { PatientProfile } from '../../profile';
import type { SectionModule } from '../../shell/navigation/module-service';
import type { Services } from '../../shell/services';
import type { OutsideCall } from './outside-call';

/** Takes calls outside the application. */
export interface CallModule extends SectionModule {
  joinCustomCall(message: ThreadMessage, profile: PatientProfile | null, isAudio?: boolean): Promise<boolean>;
  checkDoctorEndedOngoingCall?(messages: ThreadMessage[]): void;
}

declare module '../../shell/navigation/module-registry' {
  interface SectionModules {
    'third-party-video': CallModule;
    /** An edition may bring it. */
    customVideoCalls: CallModule;
  }
}

/** Calls in the video rooms of an outside service. Its code comes with the first one. */
export class ThirdPartyVideoModule implements CallModule {
  /** there after the first call */
  call?: Promise<OutsideCall>;

  constructor(private readonly services: Services) {}

  /** Answers whether the patient is in the room. */
  async joinCustomCall(message: ThreadMessage, profile: PatientProfile | null, isAudio?: boolean): Promise<boolean> {
    this.call ??= import('./outside-call').then(({ OutsideCall }) => new OutsideCall(this.services, this));
    this.call.catch(() => {
      this.call = undefined;
    });
    return (await this.call).join(message, profile, isAudio ?? Boolean(message.isAudioCall));
  }

  // For editions: how many are in the room of an appointment.
  onPatientJoined(_appointment?: object, _shareId?: string, _room?: { participantCount: number }): void {}
  onParticipantJoined(_appointment?: object, _shareId?: string, _room?: { participantCount: number }): void {}

  /** The room tells by itself. */
  checkDoctorEndedOngoingCall(): void {}
}
