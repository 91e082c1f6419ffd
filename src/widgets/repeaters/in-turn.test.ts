/*
 * Runs eight loads through the queue, with one that fails and two that stop being wanted, and
 * checks which loads start and what each caller gets.
 */
import { expect, test, vi } from 'vitest';
import { inTurn } from './in-turn';

test('a few load at a time, and those that have only passed by are never asked for', async () => {
  const unwanted = new Set<number>();
  const asked: number[] = [];
  const answers: (() => void)[] = [];
  const all = Array.from({ length: 8 }, (_, index) =>
    inTurn(
      () => {
        asked.push(index);
        return new Promise<number>((resolve, reject) =>
          answers.push(() => (index === 1 ? reject(new Error('offline')) : resolve(index))),
        );
      },
      () => !unwanted.has(index),
    ).catch(() => 'failed'),
  );
  await vi.waitFor(() => expect(asked).toEqual([0, 1, 2, 3]));
  unwanted.add(4).add(5);
  // Answering the first four frees their places, also the place of the failed load 1. The queue
  // then drops 4 and 5 and starts 6 and 7.
  for (const answer of answers) answer();
  await vi.waitFor(() => expect(asked).toEqual([0, 1, 2, 3, 6, 7]));
  for (const answer of answers) answer();
  expect(await Promise.all(all)).toEqual([0, 'failed', 2, 3, undefined, undefined, 6, 7]);
});
