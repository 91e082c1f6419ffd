import { move } from 'piscina';
import { register } from 'tsx/esm/api';

// Packages write pages about each damaged file. What matters of it arrives as an error.
for (const way of ['log', 'info', 'warn', 'error']) console[way] = () => {};

// A worker reads no TypeScript by itself.
register();
const jobs = await import('./jobs.ts');

export default async ({ name, input }) => {
  const result = await jobs[name](input);
  // Whole documents aren't copied.
  return result instanceof Uint8Array ? move(result) : result;
};
