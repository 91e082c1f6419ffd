/*
 * Checks with a simulated clock that `poolCall` gives up after 30 seconds.
 */
import { expect, test, vi } from 'vitest';
import { poolCall } from './user-pool-call';

test('a user pool that does not answer counts as no connection', async () => {
  vi.useFakeTimers();
  // Attached before the clock moves, so that the rejection is handled when it comes.
  const refused = expect(poolCall(() => {})).rejects.toMatchObject({ code: 'NetworkingError' });
  await vi.advanceTimersByTimeAsync(30_000);
  await refused;
  vi.useRealTimers();
});
