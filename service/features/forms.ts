/*
 * Hands out questionnaires and accepts their answers. A form from a conversation is released only
 * if a message stored for the patient asks for it, while the two home forms need no such request.
 * The first comes in the patient's language, the others in the language of the path.
 */
import type { CompletedMedicalForm } from '../../src/assistant';
import type { HomeForm } from '../../src/booking/forms/home-forms';
import type { ThreadMessage } from '../../src/messages';
import { formIn } from '../forms';
import { Refusal } from '../http/refusal';
import type { Feature } from '.';

export const forms: Feature = (app) => {
  app.post<{ Body: { medicalFormId: string; originalMessage: ThreadMessage } }>(
    '/api/v1/getMedicalForm',
    ({ body: { medicalFormId, originalMessage }, patient }) => {
      // Only the id of the sent message is used. The form's id is read from the stored message, so
      // the sent copy can't change it.
      const known = patient.records('message').find(({ _id }) => _id === originalMessage?._id);
      const wanted = (known?.customMessageData as { medicalFormId?: string } | undefined)?.medicalFormId;
      // Without the first test, a request with no form id would pass for a message that asks for
      // no form, because both ids would be `undefined`.
      if (!medicalFormId || wanted !== medicalFormId) throw new Refusal(400, 'Nobody asked for this form.');
      return formIn(patient.language, medicalFormId);
    },
  );

  app.get<{ Params: { language: string } }>(
    '/api/v1/getHomeForms/:language',
    ({ params: { language } }): HomeForm[] => [
      { id: 'before-visit', type: 'search', isRequired: true, form: formIn(language, 'before-visit') },
      { id: 'search', type: 'search', isDefault: true, form: formIn(language, 'search') },
    ],
  );
  // The real service passes the answers to the booking partner's search. The simulated partner can't use them.
  app.post<{ Body: { id?: string; form?: { formAnswers?: object[] } } }>('/api/v1/submitHomeForm', ({ body }) => {
    // An empty list of answers is accepted.
    if (!body.id || !body.form?.formAnswers) throw new Refusal(400, 'These are no answers.');
    return {};
  });

  app.post<{ Body: { formData: CompletedMedicalForm; email: string } }>('/api/v1/emailMedicalForm', ({ body }) => {
    // Printed to the console, because no mails are sent.
    console.log(`Form "${body.formData.formName}" for ${body.email}`);
    return {};
  });
};
