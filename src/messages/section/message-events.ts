import type { PatientThreadViewModel } from '../conversation/patient-thread-view-model';
import type { PreparedMessage } from '../model/prepared-message';
import type { ThreadMessage } from '../model/thread-message';
import type { ThreadRecord } from '../model/thread-record';

/** Events of the messages section, for the application and for a clinic's scripts. */
export interface MessageEvents {
  /** Raised before a notification is shown. A listener can set `cancelPopup` to prevent it. */
  beforeNewMessagePopup: {
    thread: ThreadRecord;
    /** The new messages. Set only if the conversation is open behind another view and still loads new messages there,
     *  for example during a call. */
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
