/*
 * Checks how answers, forms and notification requests are built and looked up, using one
 * questionnaire that was recorded twice. The two forms stand in the order of recording, so a
 * search from the first or from the newest gives different results.
 */
import { expect, test } from 'vitest';
import { fakeServices } from '../../shell/fake-services';
import type { InstalledProtocol } from './model/installed-protocol';
import { ProtocolOperations } from './protocol-operations';

const operations = new ProtocolOperations(fakeServices({ site: { root: 'https://care.example' } }));

const form = (id: string, answers: Record<string, string>) => ({
  type: 'form',
  medicalFormData: { id },
  formAnswers: Object.entries(answers).map(([question, a]) => ({ id: question, a, answerData: { text: a } })),
});
/**
 * Only the second form has an answer for `weight`, so finding it shows that the search goes on
 * past the first form.
 */
const forms = [form('intake', { pain: 'yes' }), form('intake', { pain: 'no', weight: '80' })];

// In the first case no form says "never", but the second has the weight "80", which suffices. In
// the second case 80 > 90 is false. In the third, the function would return true, but isn't called
// without an answer.
test.each<[string, Parameters<ProtocolOperations['checkAnswerMatch']>[1], boolean]>([
  ['one of several answers is enough', { pain: 'never', weight: '80' }, true],
  ['a function decides', { weight: (answer) => Number(answer) > 90 }, false],
  ['an unanswered question counts for nothing', { age: () => true }, false],
])('answers match: %s', (_, criteria, result) => {
  expect(operations.checkAnswerMatch(forms, criteria)).toBe(result);
});

test('answers and forms are found from the first or from the newest', () => {
  const protocol = { protocolKey: 'back', clientItems: forms } as unknown as InstalledProtocol;
  expect([operations.getAnswer(forms, 'pain'), operations.getAnswer(forms, 'age')]).toEqual(['yes', '']);
  expect([operations.getAnswerData(forms, 'weight'), operations.getAnswerData(forms, 'age')]).toEqual([
    { text: '80' },
    {},
  ]);
  expect(operations.getFormData(protocol, 'intake')).toBe(forms[0]);
  expect(operations.getFormData(protocol, 'intake', true)).toBe(forms[1]);
  // Searching from the newest reverses a copy, so the protocol's own list keeps its order.
  expect(protocol.clientItems![0]).toBe(forms[0]);
});

test('a notification request carries the protocol’s own fields', () => {
  // The extra fields are spread last, so "Now" replaces the text "Measure".
  expect(operations.createNotification('week', 'diary', 'Measure', { text: 'Now' })).toEqual({
    type: 'notification',
    pushNotification: true,
    group: 'week',
    data: { componentId: 'diary', text: 'Now' },
  });
});
