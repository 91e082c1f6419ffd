import { expect, test, vi } from 'vitest';
import type { PatientThreadViewModel, ThreadMessage } from '../../../messages';
import { fakeServices } from '../../../shell/fake-services';
import { MedicalFormService } from './medical-form-service';

const request = (_id: string, customMessageData: object) => ({ _id, customMessageData }) as ThreadMessage;

test('a form that was answered on another device no longer waits here', async () => {
  const answered = request('sleep', { medicalFormId: 'sleep', formSent: true });
  const shown = ['sleep', 'heart'].map((medicalFormId) => request(medicalFormId, { medicalFormId }));
  const _refreshMessageUI = vi.fn();
  const thread = {
    threadMessages: shown.map((originalMessage) => ({ _id: originalMessage._id, originalMessage })),
    messageService: { updateCachedMessage() {} },
    _refreshMessageUI,
  } as unknown as PatientThreadViewModel;
  const getOne = vi.fn().mockResolvedValue(answered);
  const service = new MedicalFormService(thread, fakeServices({ server: { message: { getOne } } as never }));
  service.beforeNew([request('answers', { medicalFormId: 'sleep', medicalFormData: {} })]);
  await vi.waitFor(() => expect(_refreshMessageUI).toHaveBeenCalledExactlyOnceWith({ _id: 'sleep' }, answered));
  expect(getOne).toHaveBeenCalledExactlyOnceWith('sleep');
});
