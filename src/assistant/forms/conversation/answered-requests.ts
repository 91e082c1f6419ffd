import type { PatientThreadViewModel, ThreadMessage } from '../../../messages';

const formOf = ({ customMessageData }: ThreadMessage) => customMessageData?.medicalFormId;
const isAnswer = ({ customMessageData }: ThreadMessage) => Boolean(customMessageData?.medicalFormData);
const isMarked = ({ customMessageData }: ThreadMessage) => Boolean(customMessageData?.formSent);

/** Requests whose answers are there, but not their mark: that is a message of its own to the service, and comes late or gets
 *  lost. Answers don't say which request they belong to. A doctor may ask for the same form again, so each marked request
 *  has one set of them. `messages`: the oldest first. */
export function answeredRequests(messages: readonly ThreadMessage[]): ThreadMessage[] {
  const forms = new Set(messages.filter(isAnswer).map(formOf));
  return [...forms].flatMap((form) => {
    const ofForm = messages.filter((message) => formOf(message) === form);
    const answers = ofForm.filter(isAnswer);
    const requests = ofForm.filter((message) => !isAnswer(message));
    const unmarked = answers.length - requests.filter(isMarked).length;
    const open = requests.filter((request) => !isMarked(request) && request.date < answers.at(-1)!.date);
    return unmarked > 0 ? open.slice(-unmarked) : [];
  });
}

/** What the service hasn't heard is tried again when the conversation is opened the next time. */
export async function markAnswered(thread: PatientThreadViewModel, request: ThreadMessage): Promise<void> {
  const { customMessageData } = request;
  const marked = { customMessageData: { ...customMessageData, formSent: true } };
  const controller = thread.getMessageController();
  const isTold = await controller.updateThreadMessage({ originalMessage: request }, marked, thread);
  if (isTold === false) controller.messageService.updateCachedMessage(request, { customMessageData });
}
