import { ViewModel } from '../../toolkit';

/** Doctor who gets the uploaded pictures. */
export interface UploadRecipient {
  shareId: string;
  displayName: string;
  doctorId: string;
}

type Code = string | number;

/** Each code is shown for `LIFE` seconds. The next one is requested `ASK_BEFORE` seconds before the end. */
const LIFE = 30;
const ASK_BEFORE = 3;

/** View model of the screen with a one-time code, which is replaced by a new one when it expires. */
export class DesktopUploadViewModel extends ViewModel<{ requestCode: object }> {
  loading = true;
  /** the code shown; 0 if there is none */
  verificationCode: Code = 0;
  expireSeconds = LIFE;
  recipient?: UploadRecipient;
  /** next code, which is shown when the current one expires */
  newVerficationCode: Code = 0;
  #end = 0;
  #timer?: ReturnType<typeof setInterval>;

  constructor(
    /** id of the person whose documents the uploads are added to */
    readonly person: string,
  ) {
    super();
    this.track(() => () => this.#stop());
  }

  setRecipient(recipient: UploadRecipient): void {
    this.recipient = recipient;
  }

  setVerificationCode(code: Code): void {
    if (this.verificationCode) {
      this.newVerficationCode = code;
      return;
    }
    this.verificationCode = code;
    this.loading = false;
    this.#end = Date.now() + LIFE * 1000;
    this.#stop();
    this.#timer = setInterval(() => this.#tick(), 1000);
  }

  onNavigateBack(): void {
    this.#stop();
  }

  /** Counts down by the clock and not by the number of calls, because timers pause while the phone sleeps. */
  #tick(): void {
    let before = this.expireSeconds;
    this.expireSeconds = Math.ceil((this.#end - Date.now()) / 1000);
    if (this.expireSeconds <= 0 && this.newVerficationCode) {
      this.verificationCode = this.newVerficationCode;
      this.newVerficationCode = 0;
      // The new code's time began when the old one expired.
      this.#end += LIFE * 1000;
      this.expireSeconds += LIFE;
      before = LIFE;
    }
    if (before > ASK_BEFORE && this.expireSeconds <= ASK_BEFORE) this.trigger('requestCode', {});
    if (this.expireSeconds > 0) return;
    this.verificationCode = 0;
    this.expireSeconds = LIFE;
    this.loading = true;
    this.#stop();
  }

  #stop(): void {
    clearInterval(this.#timer);
  }
}
