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
    // An answer doesn't name its request. If there are more answers than requests marked with `formSent`, each
    // additional answer counts for one of the latest unmarked requests.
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
  // If the service hasn't stored the mark, removes it from the cache. Otherwise the application would think that the
  // mark was sent, and never try again.
  if (isTold === false) controller.messageService.updateCachedMessage(request, { customMessageData });
}
