import type { PatientThreadViewModel, ThreadMessage } from '../../../messages';

const formOf = ({ customMessageData }: ThreadMessage) => customMessageData?.medicalFormId;
const isAnswer = ({ customMessageData }: ThreadMessage) => Boolean(customMessageData?.medicalFormData);
const isMarked = ({ customMessageData }: ThreadMessage) => Boolean(customMessageData?.formSent);

/** Returns the requests for forms that the patient has answered, but that lack the mark `formSent`. The mark can be
 *  missing because it is sent separately from the answers. An answer doesn't name its request. So if a form has more
 *  answers than marks, its latest requests without a mark are returned, one for each missing mark. `messages` must
 *  begin with the oldest one. */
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

/** Marks a request as answered. If the service doesn't receive the mark, the mark is also removed from the message in
 *  the device's cache. Then the next visit of the conversation sends it again. */
export async function markAnswered(thread: PatientThreadViewModel, request: ThreadMessage): Promise<void> {
  const { customMessageData } = request;
  const marked = { customMessageData: { ...customMessageData, formSent: true } };
  const controller = thread.getMessageController();
  const isTold = await controller.updateThreadMessage({ originalMessage: request }, marked, thread);
  if (isTold === false) controller.messageService.updateCachedMessage(request, { customMessageData });
}
