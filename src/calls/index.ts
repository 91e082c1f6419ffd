import type { Services } from '../shell/services';

export type {
  CallCardFields,
  CallCustomData,
  CallIceServer,
  CallMessageFields,
  CallRecording,
} from './model/call-message';

export function registerCalls(_services: Services): void {
  // Nothing of it starts with the page.
}
