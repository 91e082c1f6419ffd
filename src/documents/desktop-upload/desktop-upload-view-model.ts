import { ViewModel } from '../../toolkit';

/** The doctor who gets what is uploaded. */
export interface UploadRecipient {
  shareId: string;
  displayName: string;
  doctorId: string;
}

type Code = string | number;

/** seconds */
const LIFE = 30;
const ASK_BEFORE = 3;

/** Shows a one-time code until the next one takes its place. */
export class DesktopUploadViewModel extends ViewModel<{ requestCode: object }> {
  loading = true;
  /** 0: none is shown */
  verificationCode: Code = 0;
  expireSeconds = LIFE;
  recipient?: UploadRecipient;
  /** came while another was shown */
  newVerficationCode: Code = 0;
  #end = 0;
  #timer?: ReturnType<typeof setInterval>;

  constructor(
    /** whose documents the pictures join */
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

  /** By the clock: the phone may sleep while its owner goes to the computer. */
  #tick(): void {
    let before = this.expireSeconds;
    this.expireSeconds = Math.ceil((this.#end - Date.now()) / 1000);
    if (this.expireSeconds <= 0 && this.newVerficationCode) {
      this.verificationCode = this.newVerficationCode;
      this.newVerficationCode = 0;
      // Its time has run since the other one ended.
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
