import { move } from 'piscina';
import { register } from 'tsx/esm/api';

// Turns off the console, because packages log long texts about each damaged file. The error that they throw is enough.
for (const way of ['log', 'info', 'warn', 'error']) console[way] = () => {};

// Lets this worker thread load TypeScript files.
register();
const jobs = await import('./jobs.ts');

export default async ({ name, input }) => {
  const result = await jobs[name](input);
  // Moves the document to the main thread, which is faster than a copy.
  return result instanceof Uint8Array ? move(result) : result;
};
