import { texts } from '../../localization';
import type { Services } from '../../shell/services';

const MOST_SECONDS = 45;
const NOT_VALID = 'not_valid';

/** Looks at a video before it is uploaded. */
export class VideoUploadValidator {
  constructor(private readonly services: Pick<Services, 'dialogs' | 'nativeShell' | 'page'>) {}

  /** The user has read why, if not. */
  isAccepted(file: File): Promise<boolean> {
    return this.assertDuration(file)
      .then(() => this.assertUserConfirm())
      .then(
        () => true,
        () => false,
      );
  }

  /** Answers whole seconds. */
  async assertDuration(file: File): Promise<number> {
    const duration = Math.floor(await readDuration(file).catch(() => 0)) || 0;
    if (duration > 0 && duration <= MOST_SECONDS) return duration;
    void this.services.dialogs.showMessage(duration > MOST_SECONDS ? texts.durationError : texts.selectCorrectVideo);
    throw NOT_VALID;
  }

  /** Phones with Android open the camera for a video, and what it has recorded would leave at once. */
  async assertUserConfirm(): Promise<void> {
    const { dialogs, nativeShell, page } = this.services;
    if (nativeShell.device.system !== 'android' || page.isDesktopApp) return;
    if (!(await dialogs.showConfirm(texts.videoSendConfirmation))) throw NOT_VALID;
  }
}

async function readDuration(file: File): Promise<number> {
  const video = document.createElement('video');
  const address = URL.createObjectURL(file);
  try {
    return await new Promise((resolve, reject) => {
      video.onloadedmetadata = () => {
        if (video.duration !== Number.POSITIVE_INFINITY) resolve(video.duration);
        // Browsers record without writing the length. They find it when they look for the end.
        else video.currentTime = Number.MAX_SAFE_INTEGER;
      };
      video.ondurationchange = () => {
        if (video.currentTime > 0 && Number.isFinite(video.duration)) resolve(video.duration);
      };
      video.onerror = reject;
      video.preload = 'metadata';
      video.src = address;
    });
  } finally {
    URL.revokeObjectURL(address);
    video.removeAttribute('src');
  }
}
