/*
 * Uses the recordings that the message carries, or else asks the server once, and opens the player
 * only if either gives a list.
 */
import { config } from '../../config';
import { texts } from '../../localization';
import type { ThreadMessage } from '../../messages';
import { asOffline } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import type { CallRecording } from '../model/call-message';
import { recordingView } from '../views';
import { RecordingViewModel } from './recording-view-model';

interface Reply {
  recordingsReady: boolean;
  recordings?: CallRecording[];
}

/** Opens the recording of a call, or tells the user why it isn't available. */
export async function tryPlayRecording(message: ThreadMessage, services: Services): Promise<void> {
  const { app, dialogs, page, requests, viewService } = services;
  if (!page.isDesktopApp && !config.isDesktopApp) {
    void dialogs.showMessage(texts.playRecordingInDektopMessage);
    return;
  }
  // A list without the flag is ignored: with `recordingsReady` false, the server is asked even if
  // `recordings` is filled.
  let recordings = message.recordingsReady ? message.recordings : undefined;
  if (!recordings) {
    app.showLoading();
    try {
      const reply = await requests.getJSON<Reply>(`checkVideoRecording/${encodeURIComponent(message._id)}/undefined`);
      recordings = reply.recordingsReady ? reply.recordings : undefined;
      // Also covers a reply that says ready but has no list.
      if (!recordings) void dialogs.showMessage(texts.recordingNotReady);
    } catch (error) {
      // Not awaited, so `finally` hides the loading indicator while the message may still be open.
      void dialogs.showMessage(asOffline(error));
    } finally {
      app.hideLoading();
    }
  }
  // After a failed request, `recordings` is still undefined, so no view opens.
  if (recordings) viewService.navigateToView(recordingView, new RecordingViewModel(recordings, services));
}
