import type { PatientThreadViewModel, ThreadMessage } from '../../../messages';

const formOf = ({ customMessageData }: ThreadMessage) => customMessageData?.medicalFormId;
const isAnswer = ({ customMessageData }: ThreadMessage) => Boolean(customMessageData?.medicalFormData);
const isMarked = ({ customMessageData }: ThreadMessage) => Boolean(customMessageData?.formSent);

/** Returns the answered requests that lack the mark `formSent`. `messages` must begin with the oldest one. */
export function answeredRequests(messages: readonly ThreadMessage[]): ThreadMessage[] {
  const forms = new Set(messages.filter(isAnswer).map(formOf));
  return [...forms].flatMap((form) => {
    const ofForm = messages.filter((message) => formOf(message) === form);
    const answers = ofForm.filter(isAnswer);
    const requests = ofForm.filter((message) => !isAnswer(message));
    // An answer doesn't say which request it belongs to. Some requests are already marked as answered. If there are
    // more answers than marked requests, the remaining answers count for the latest requests without a mark.
    const unmarked = answers.length - requests.filter(isMarked).length;
    const open = requests.filter((request) => !isMarked(request) && request.date < answers.at(-1)!.date);
    return unmarked > 0 ? open.slice(-unmarked) : [];
  });
}

export async function markAnswered(thread: PatientThreadViewModel, request: ThreadMessage): Promise<void> {
  const { customMessageData } = request;
  const marked = { customMessageData: { ...customMessageData, formSent: true } };
  const controller = thread.getMessageController();
  const isTold = await controller.updateThreadMessage({ originalMessage: request }, marked, thread);
  // Removes the mark if the service hasn't stored it, because the application never sends an existing mark again.
  if (isTold === false) controller.messageService.updateCachedMessage(request, { customMessageData });
}
