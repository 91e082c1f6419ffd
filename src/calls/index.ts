export type {
  CallCardFields,
  CallCustomData,
  CallIceServer,
  CallMessageFields,
  CallRecording,
} from './model/call-message';
