import { expect, test, vi } from 'vitest';
import { fakeServices } from '../../shell/fake-services';
import type { MessageController } from './message-controller';
import { NewMessageFlow } from './new-message-flow';

test('a new case is covered until its conversation opens, so no press on the way there leaves the application', async () => {
  const log: string[] = [];
  const note = (text: string) => async () => void log.push(text);
  const services = fakeServices({
    loadingTool: {
      guardSlowSave(work) {
        void work.then(note('uncovered'));
        return work;
      },
    },
    navigation: { goBackAndWait: (count) => Promise.resolve().then(note(`${count} back`)) },
    newMessageDraft: { forget() {} },
    sectionService: { currentSection: 'messages' },
    viewService: { getCurrentViewElementId: () => '#ask-payment', getCurrentViewModel: () => undefined },
  });
  const controller = {
    messageService: { findOrOpenThread: async () => ({}) },
    openThread: note('opened'),
    sendNewMessage: async () => {
      log.push('sent');
      return {};
    },
  };
  const flow = new NewMessageFlow(services, controller as unknown as MessageController);
  flow.wizard.trigger('done', { result: { goBackSteps: 5, hasNewMessage: true } });
  await vi.waitFor(() => expect(log).toEqual(['sent', '5 back', 'uncovered', 'opened']));
});
