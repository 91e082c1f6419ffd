/*
 * Fills a new demo account, lets one conversation receive each kind of card, and then runs the
 * stored records of the patient and of each family member through `problemOf`.
 */
import { expect, test } from 'vitest';
import { addFurtherConversations } from '../demo/connections';
import { addDemoPatient } from '../demo/patient';
import { connectionsOf } from '../doctors/connections';
import { cards } from '../messages/cards';
import { Conversation } from '../messages/conversation';
import { World } from '../world';
import { kinds } from './kinds';
import { problemOf } from './known-fields';

test('the demo’s records, and all that its doctors send, hold only what records can hold', () => {
  const { patient } = addDemoPatient(new World());
  addFurtherConversations(patient);
  const conversation = Conversation.find(patient, connectionsOf(patient)[0]!._id);
  for (const card of Object.values(cards)) conversation.addCard(card, {});
  // Each record adds one entry, which is `undefined` if the record is in order, so the length of
  // the list tells how many records were checked.
  const problems = [patient, ...patient.family.values()].flatMap((person) =>
    kinds.flatMap((kind) => person.records(kind.name).map((record) => problemOf(kind, kind.name, record))),
  );
  // Without this lower bound, the test would also pass if no records were found.
  expect(problems.length).toBeGreaterThan(1000);
  expect([...new Set(problems.filter(Boolean))]).toEqual([]);
});
