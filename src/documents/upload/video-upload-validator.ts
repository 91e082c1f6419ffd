import { texts } from '../../localization';
import type { Services } from '../../shell/services';

const MOST_SECONDS = 45;
const NOT_VALID = 'not_valid';

/** Checks a video before it is uploaded. */
export class VideoUploadValidator {
  constructor(private readonly services: Pick<Services, 'dialogs' | 'nativeShell' | 'page'>) {}

  /** Resolves with whether the video may be uploaded. If not, either a message has told the user why, or the user has
   *  declined the upload. */
  isAccepted(file: File): Promise<boolean> {
    return this.assertDuration(file)
      .then(() => this.assertUserConfirm())
      .then(
        () => true,
        () => false,
      );
  }

  /** Resolves with the video's length in whole seconds. If the video is too long or can't be read, shows a message and
   *  rejects. */
  async assertDuration(file: File): Promise<number> {
    const duration = Math.floor(await readDuration(file).catch(() => 0)) || 0;
    if (duration > 0 && duration <= MOST_SECONDS) return duration;
    void this.services.dialogs.showMessage(duration > MOST_SECONDS ? texts.durationError : texts.selectCorrectVideo);
    throw NOT_VALID;
  }

  /** Asks for a confirmation on Android phones. There, choosing a video opens the camera, and without this question the
   *  new recording would be uploaded immediately. */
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
        // Recordings made in a browser don't state their length. The browser finds it by jumping to the end.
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
