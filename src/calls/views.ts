import { defineView } from '../shell/navigation/view-service';

/** View of the current call. It is persistent, so the call goes on while another view is in front. */
export const videoCallView = defineView({
  viewId: 'videoCall',
  elementId: '#video-call',
  screen: () => import('./screen/CallScreen.vue'),
  transition: 'overlay:up',
  isPersistent: true,
  strictNavigateBack: true,
});

export const recordingView = defineView({
  viewId: 'playVideoRecording',
  elementId: '#play-video-recording',
  screen: () => import('./recording/RecordingScreen.vue'),
  transition: 'overlay:up',
});
