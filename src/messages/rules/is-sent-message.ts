import type { ThreadMessage } from '../model/thread-message';
import type { NewMessageBody } from './new-message-body';

/** Fields that are compared to find out whether two messages are the same. */
const FIELDS = [
  'message',
  'systemMessageType',
  'callId',
  'callRequestStart',
  'groupCallRequestStart',
  'callRequestEnd',
];

const idsOf = (images: { _id: string }[] = []): string =>
  images
    .map(({ _id }) => _id)
    .sort()
    .join();

const formOf = ({ customMessageData }: Pick<ThreadMessage, 'customMessageData'>): string | undefined =>
  customMessageData?.medicalFormData?.completedFormId;

/** Returns whether `message` was sent by the patient and has the same content as `sent`. */
export const isSentMessage = (message: ThreadMessage, sent: NewMessageBody): boolean =>
  Boolean(message.isOutgoing) &&
  FIELDS.every((field) => (message[field as never] || '') === (sent[field as never] || '')) &&
  idsOf(message.images) === idsOf(sent.images) &&
  message.audio?._id === sent.audio?._id &&
  formOf(message) === formOf(sent) &&
  message.assistantMessage?._id === sent.assistantMessage?._id &&
  Boolean(message.botData) === Boolean(sent.botData);
