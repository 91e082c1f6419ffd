/*
 * Checks the list of prescriptions against four small conversations, once for the patient and once
 * for the child. The fake message service returns the conversations, and opening the rows reveals
 * their order and the message that each belongs to.
 */
import { expect, test, vi } from 'vitest';
import type { ThreadMessage } from '../../messages';
import { fakeServices } from '../../shell/fake-services';
import { PrescriptionListViewModel } from './prescription-list-view-model';

const prescription = (prescriptionNo: string, day: number) => ({ prescriptionNo, date: `2024-05-0${day}T12:00:00Z` });
const stored = (fields: Partial<ThreadMessage>) => fields as ThreadMessage;
/**
 * Holds the prescription as JSON text. The message to the pharmacy holds it as an object, so both
 * forms are covered.
 */
const conclusion = (_id: string, no: string, day: number) =>
  stored({ _id, conclusion: JSON.stringify({ prescription: prescription(no, day) }) });

/** Cached messages by conversation. The conversation `ofChild` is about a child of the patient. */
const messages: Record<string, ThreadMessage[] | undefined> = {
  doctor: [conclusion('m1', 'A', 1), stored({ _id: 'm2', message: 'Hello' }), conclusion('m3', 'B', 3)],
  pharmacy: [stored({ _id: 'm4', isOutgoing: true, customMessageData: { prescription: prescription('A', 1) } })],
  ofChild: [conclusion('m5', 'C', 2)],
  unread: undefined,
};

// Prescription A is in m1 and in the outgoing m4, and m1 stays. B of day 3 comes before A of day
// 1.
test.each([
  ['ana', ['B m3', 'A m1']],
  ['child', ['C m5']],
])('the list of %s has their own prescriptions once, newest first', async (person, expected) => {
  const showPrescription = vi.fn();
  const threads = Object.keys(messages).map((threadKey) => ({
    threadKey,
    originalShare: { childId: threadKey === 'ofChild' ? 'child' : undefined },
  }));
  const services = fakeServices({
    activeProfileService: { getId: () => person },
    featureParts: { ready: async () => {} },
    messageController: {
      messageService: {
        getAllThreads: async () => threads,
        // Gives undefined for `unread`, which has to count as a conversation without messages.
        getCachedThreadMessages: ({ threadKey }: { threadKey: string }) => messages[threadKey],
      } as never,
    },
    moduleService: { getModuleByName: () => ({ showPrescription }) as never },
    user: { id: 'ana' },
  });
  const list = new PrescriptionListViewModel(services);
  await list.load();
  for (const row of list.prescriptions) row.onViewPrescription();
  expect(showPrescription.mock.calls.map(([shown, { messageId }]) => `${shown.prescriptionNo} ${messageId}`)).toEqual(
    expected,
  );
});
