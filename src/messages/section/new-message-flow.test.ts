/*
 * Checks the way from the press that asks for a new conversation to the moment it opens. The first
 * test runs the real `NewMessageFlow` to its end against a fake controller, and compares the order
 * of the logged steps. The other two run the real `MessageController` and replace `start` on the
 * flow's prototype, so they see only whether the steps would begin. Their fake views read a
 * variable late, so a test can let the patient leave while a request is pending.
 */
import { expect, test, vi } from 'vitest';
import { fakeServices } from '../../shell/fake-services';
import { MessageController } from './message-controller';
import { NewMessageFlow } from './new-message-flow';

test('a new case is covered until its conversation opens, so no press on the way there leaves the application', async () => {
  const log: string[] = [];
  const note = (text: string) => async () => void log.push(text);
  const services = fakeServices({
    loadingTool: {
      // The callback is attached before the flow awaits the same promise, so 'uncovered' is logged
      // before the flow can go on to 'opened'.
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
  // `start` wasn't called, so the flow knows no beginning and falls back on `goBackSteps`: 5 views
  // are closed.
  flow.wizard.trigger('done', { result: { goBackSteps: 5, hasNewMessage: true } });
  await vi.waitFor(() => expect(log).toEqual(['sent', '5 back', 'uncovered', 'opened']));
});

test('without knowing the family nobody begins a conversation, and whoever is still there reads why', async () => {
  const begin = vi.spyOn(NewMessageFlow.prototype, 'start').mockResolvedValue();
  const showMessage = vi.fn();
  let isHere = true;
  const services = fakeServices({
    activeProfileService: { isMainProfileActive: () => true },
    dialogs: { showMessage },
    navigation: { guardSlowOpening: (fetching) => fetching },
    profileService: { hasFamilyMembers: () => Promise.reject('refused') },
    viewService: { rememberView: () => () => isHere },
  });
  const controller = new MessageController(services, { bind() {} } as never);
  await controller.navigateToNewMessage();
  const leaving = controller.navigateToNewMessage();
  // The second request is still pending here, so its refusal finds the patient gone. Two refusals
  // therefore give one message.
  isHere = false;
  await leaving;
  expect([begin.mock.calls, showMessage.mock.calls]).toEqual([[], [['refused']]]);
});

test('a second press begins no second way to a new conversation, except for who has left the first one', async () => {
  const begun: unknown[] = [];
  vi.spyOn(NewMessageFlow.prototype, 'start').mockImplementation(async ({ otherRecipient }) => {
    begun.push(otherRecipient);
  });
  let view = 'weber';
  const answers: (() => void)[] = [];
  const services = fakeServices({
    activeProfileService: { isMainProfileActive: () => true },
    navigation: { guardSlowOpening: (fetching) => fetching },
    profileService: { hasFamilyMembers: () => new Promise((resolve) => answers.push(() => resolve(false))) },
    viewService: {
      rememberView() {
        const pressed = view;
        return () => pressed === view;
      },
    },
  });
  const controller = new MessageController(services, { bind() {} } as never);
  const ask = () => controller.navigateToNewMessage(view as never);
  // Each pair of presses shares one request, so four presses leave two answers. The view changes
  // before either answer arrives, so 'weber' is dropped and only 'martin' begins.
  const first = [ask(), ask()];
  view = 'martin';
  const second = [ask(), ask()];
  for (const answer of answers) answer();
  await Promise.all([...first, ...second]);
  expect([begun, answers.length]).toEqual([['martin'], 2]);
});
