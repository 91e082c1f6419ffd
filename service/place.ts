import { once } from 'node:events';
import { createServer } from 'node:net';

/** Problem that prevents the start and that the user can solve. Its message says how. */
export class StartProblem extends Error {}

/** Port and host on which the service listens. */
export interface Place {
  port: number;
  host: string;
}

export const chosenPlace: Place = {
  port: Number(process.env.PORT || 8080),
  host: process.env.HOST || '127.0.0.1',
};

/** Returns a message for the user that says why the service can't listen on this port. */
export function problemOf(error: NodeJS.ErrnoException, { port }: Place): StartProblem {
  if (error.code === 'EADDRINUSE')
    return new StartProblem(`Port ${port} is in use. Choose another one with PORT=${port + 1}`);
  return new StartProblem(`The service can't start with this PORT or HOST: ${error.message}`);
}

/** Rejects with a `StartProblem` if the service can't listen on this port. */
export async function tryPlace(place: Place): Promise<void> {
  const probe = createServer();
  try {
    probe.listen(place);
    await once(probe, 'listening');
  } catch (error) {
    throw problemOf(error as Error, place);
  }
  probe.close();
}
