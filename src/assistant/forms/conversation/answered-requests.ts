import type { PatientThreadViewModel, ThreadMessage } from '../../../messages';

const formOf = ({ customMessageData }: ThreadMessage) => customMessageData?.medicalFormId;
const isAnswer = ({ customMessageData }: ThreadMessage) => Boolean(customMessageData?.medicalFormData);
const isMarked = ({ customMessageData }: ThreadMessage) => Boolean(customMessageData?.formSent);

/** Returns the requests for forms that were answered but aren't marked with `formSent`. This mark is sent separately
 *  and may be lost. An answer doesn't say to which request it belongs, so the answers and the marks of each form are
 *  counted. `messages` must begin with the oldest one. */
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

/** Marks a request as answered. If the service doesn't receive the mark, the device forgets it, and the next visit
 *  of the conversation tries again. */
export async function markAnswered(thread: PatientThreadViewModel, request: ThreadMessage): Promise<void> {
  const { customMessageData } = request;
  const marked = { customMessageData: { ...customMessageData, formSent: true } };
  const controller = thread.getMessageController();
  const isTold = await controller.updateThreadMessage({ originalMessage: request }, marked, thread);
  if (isTold === false) controller.messageService.updateCachedMessage(request, { customMessageData });
}
