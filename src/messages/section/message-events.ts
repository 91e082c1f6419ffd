import type { PatientThreadViewModel } from '../conversation/patient-thread-view-model';
import type { PreparedMessage } from '../model/prepared-message';
import type { ThreadMessage } from '../model/thread-message';
import type { ThreadRecord } from '../model/thread-record';

/** Events of the whole section, also for scripts of editions. */
export interface MessageEvents {
  /** A listener that sets `cancelPopup` keeps the notice away. */
  beforeNewMessagePopup: {
    thread: ThreadRecord;
    /** what has arrived in the conversation, if it is open under another tab */
    messagesData?: { appendedMessages: PreparedMessage[] };
    isOpenedThread: boolean;
    cancelPopup: boolean;
  };
  threadViewModelCreated: { threadViewModel: PatientThreadViewModel };
  threadViewCreated: { threadViewModel: PatientThreadViewModel };
  threadDataBound: { threadViewModel: PatientThreadViewModel; thread: ThreadRecord };
  beforeNewMessagesReceived: { newMessages: ThreadMessage[] };
  afterNewMessagesReceived: { appendedMessages: PreparedMessage[] };
  messageSent: { sentFromThread?: boolean; sentFromNewMessage?: boolean };
  onCallConnected: { message: { originalMessage: ThreadMessage }; thread: ThreadRecord };
}
