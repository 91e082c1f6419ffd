import { h, render } from 'vue';
import { texts } from '../../localization';
import type { ThreadMessage } from '../../messages';
import { type CallFrame, createCallFrame } from '../../platform/call-frame';
import type { PatientProfile } from '../../profile';
import type { Services } from '../../shell/services';
import { endCurrentCall } from '../entry/current-call';
import { askCallPermissions } from '../media/ask-permissions';
import ReturnToCall from '../screen/ReturnToCall.vue';
import MinimizeButton from './MinimizeButton.vue';
import type { ThirdPartyVideoModule } from './third-party-video-module';

/** Style of the frame, which covers the whole application. */
const FRAME_STYLE: Partial<CSSStyleDeclaration> = {
  position: 'fixed',
  top: '0',
  left: '0',
  width: '100%',
  height: '100%',
  border: '0',
  zIndex: '99000',
};
const COUNT_AFTER = 1000;
const NO_LIBRARY = 'The video application failed to initialize successfully. The page will be reloaded.';

type Needs = Pick<Services, 'dialogs' | 'nativeShell' | 'page' | 'reports' | 'user'>;

/** Call in the frame of an external video service. The user can hide the frame and come back to it. */
export class OutsideCall {
  #frame?: CallFrame;
  #callId = '';
  /** Promise of the call that the user is joining or has joined; undefined if there is none */
  #joined?: Promise<boolean>;
  #bar?: HTMLElement;

  constructor(
    private readonly services: Needs,
    private readonly hooks: Pick<ThirdPartyVideoModule, 'onParticipantJoined' | 'onPatientJoined'>,
  ) {}

  /** Resolves with whether the patient has entered the room. Rejects with the room's error message. If the user is
   *  already in this call, its frame is shown again. */
  async join(message: ThreadMessage, profile: PatientProfile | null, isAudio: boolean): Promise<boolean> {
    if (!this.#joined) {
      this.#callId = message.callId!;
      const joined = this.#enter(message, profile, isAudio);
      this.#joined = joined;
      const forget = () => {
        if (this.#joined === joined) this.#joined = undefined;
      };
      joined.then((isJoined) => isJoined || forget(), forget);
    } else if (this.#callId !== message.callId) {
      void this.services.dialogs.showMessage(texts.currentlyJoinedInAnotherCall);
      return false;
    } else if (this.#bar) this.maximizeCall();
    return this.#joined;
  }

  async #enter(message: ThreadMessage, profile: PatientProfile | null, isAudio: boolean): Promise<boolean> {
    const { dialogs, reports } = this.services;
    this.#track('Start');
    const { url = '' } = message.customMessageData?.videoRoom ?? {};
    if (!/^https?:\/\//i.test(url)) {
      // Without an address, an empty frame would cover the page.
      reports.trackError('A video room has no address');
      void dialogs.showMessage(texts.problemJoiningVideoCall);
      return false;
    }
    if (!(await askCallPermissions(isAudio, this.services))) {
      void dialogs.showMessage(isAudio ? texts.manualPermissionsAudioCall : texts.manualPermissionsVideoCall);
      return false;
    }
    const userName = [profile?.firstName, profile?.lastName].filter(Boolean).join(' ').trim() || 'Anonymous';
    this.#track('StartInfo', `${userName}, ${this.services.user.id}`);
    const frame = createCallFrame({ iframeStyle: FRAME_STYLE, videoSource: !isAudio });
    if (!frame) {
      void dialogs.showMessage(NO_LIBRARY, () => this.services.page.reload());
      return false;
    }
    frame.element.id = 'third-party-call';
    this.#track('CallFrameCreated');
    this.#frame = frame;
    const joined = this.#follow(frame, message);
    this.#track('StartJoin');
    const joining = frame.join({
      url,
      showLeaveButton: true,
      showFullscreenButton: false,
      userName,
      lang: profile?.language ?? 'en',
    });
    this.#track('AfterJoin');
    joining.then(
      () => {
        this.#track('Joined');
        if (this.#frame === frame) this.maximizeCall();
      },
      // Only logged, because the room's `error` event handles the failure.
      (error) => console.error(error),
    );
    return joined;
  }

  minimizeCall(): void {
    if (!this.#frame) return;
    this.#frame.element.style.display = 'none';
    document.body.classList.add('active-toolbar');
    this.#show(ReturnToCall, 'ion-app', () => this.maximizeCall());
  }

  maximizeCall(): void {
    if (!this.#frame) return;
    this.#frame.element.style.display = '';
    this.#frame.element.focus();
    document.body.classList.remove('active-toolbar');
    // The frame covers the whole application, so the button that hides the frame is added to `body`, outside the
    // application's element.
    this.#show(MinimizeButton, 'body', () => this.minimizeCall());
  }

  leave(): void {
    if (this.#frame) this.#destroy(this.#frame);
  }

  #follow(frame: CallFrame, { customMessageData, shareId }: ThreadMessage): Promise<boolean> {
    const { dialogs, reports } = this.services;
    const tell = (hook: 'onParticipantJoined' | 'onPatientJoined') =>
      this.hooks[hook](customMessageData?.videoRoom?.apt, shareId, { participantCount: frame.participantCount() });
    return new Promise((resolve, reject) => {
      frame.on('joined-meeting', () => {
        frame.element.classList.add('set-black-bg');
        resolve(true);
        // `tell` also reports how many participants are in the room. The room has the right number only some time after
        // the patient has joined, so the report waits.
        setTimeout(() => this.#frame === frame && tell('onPatientJoined'), COUNT_AFTER);
      });
      frame.on('participant-joined', () => tell('onParticipantJoined'));
      frame.on('left-meeting', () => {
        this.#destroy(frame);
        resolve(false);
      });
      frame.on('error', (error) => {
        this.#destroy(frame);
        reject(error.errorMsg);
        this.#track('Error', `${this.services.user.id}, error: ${JSON.stringify(error)}`);
        reports.trackError(error.errorMsg);
      });
      frame.on('camera-error', () => {
        void dialogs.showMessage(texts.cameraErrorMessage);
        reports.trackError(texts.cameraErrorMessage);
      });
    });
  }

  #destroy(frame: CallFrame): void {
    frame.destroy();
    frame.element.remove();
    if (this.#frame !== frame) return;
    this.#frame = undefined;
    this.#joined = undefined;
    document.body.classList.remove('active-toolbar');
    this.#show();
    endCurrentCall(this.#callId);
  }

  /** Replaces the component that was shown last. Without arguments, only removes it. */
  #show(component?: typeof ReturnToCall | typeof MinimizeButton, place = '', onClick?: () => void): void {
    if (this.#bar) {
      render(null, this.#bar);
      this.#bar.remove();
      this.#bar = undefined;
    }
    if (!component) return;
    this.#bar = document.createElement('div');
    document.querySelector(place)?.append(this.#bar);
    render(h(component, { onClick }), this.#bar);
  }

  #track(action: string, label = this.services.user.id): void {
    this.services.reports.trackEvent('joinCustomCall', action, label);
  }
}
