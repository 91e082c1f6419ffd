/*
 * Handles the buttons on the cards of forms in a thread, and marks answered requests when the
 * thread is read. Both buttons pass through `#whenReady`, which loads the code for forms, creates
 * `RequestedForms` once and then runs the action. Marking doesn't need that code and works without
 * it.
 */
import type { PatientThreadViewModel, PreparedMessage, ThreadPart } from '../../../messages';
import type { Services } from '../../../shell/services';
import { plainCopy } from '../../../toolkit';
import { answeredRequests, markAnswered } from './answered-requests';
import type { RequestedForms } from './requested-forms';

interface CardPress {
  data: Pick<PreparedMessage, 'originalMessage'>;
}

interface Members {
  medicalForm_start(press: CardPress): Promise<void>;
  medicalFormResult_open(press: CardPress): Promise<void>;
}

declare module '../../../messages/conversation/patient-thread-view-model' {
  interface ThreadParts extends Members {
    medicalFormService: MedicalFormService;
  }
}

/** Forms in one conversation. Most conversations have no forms, so the code for them is loaded only when the patient
 *  presses a button of a form's card. */
export class MedicalFormService implements ThreadPart {
  readonly members: Members = {
    medicalForm_start: ({ data }) => this.#whenReady((forms) => forms.start(plainCopy(data.originalMessage))),
    medicalFormResult_open: ({ data }) =>
      this.#whenReady(() => {
        // A message without form data opens nothing.
        const form = data.originalMessage.customMessageData?.medicalFormData;
        if (form) this.services.medicalFormResultService.showFilledForm(form);
      }),
  };
  #forms?: RequestedForms;

  constructor(
    private readonly thread: PatientThreadViewModel,
    private readonly services: Services,
  ) {}

  /** Marks the requests for forms that the patient has answered, on this or another device. */
  onRead(): void {
    const messages = this.thread.threadMessages.map(({ originalMessage }) => plainCopy(originalMessage));
    // The marks are sent side by side and nobody waits for them, so reading the thread isn't held
    // up.
    for (const request of answeredRequests(messages)) void markAnswered(this.thread, request);
  }

  async #whenReady(act: (forms: RequestedForms) => unknown): Promise<void> {
    const { dialogs, featureParts, navigation } = this.services;
    // The import and the feature's own parts load at the same time, and the action needs both.
    const loading = Promise.all([import('./requested-forms'), featureParts.ready('assistant')]);
    try {
      await navigation.guardSlowPromise(loading);
    } catch (error) {
      // A failed load ends the press here without running the action. The error is shown unless
      // `checkForOffline` returns true. `#forms` stays unset, so the next press tries again.
      if (!dialogs.checkForOffline()) void dialogs.showMessage(error);
      return;
    }
    const [{ RequestedForms }] = await loading;
    // One instance serves all presses in this thread. Its `#isStarting` flag is what makes a
    // second press during a start harmless, and a new instance for each press would lose it.
    this.#forms ??= new RequestedForms(this.thread, this.services);
    await act(this.#forms);
  }
}
