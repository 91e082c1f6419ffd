import type { Reporter, TestCase, TestError, TestResult } from '@playwright/test/reporter';

/** Milliseconds that the machine takes just now for always the same work. One that is shared is twice as slow at times, and so
 *  are all measures then. */
function timeOfSameWork(): number {
  const rows = Array.from({ length: 4000 }, (_, place) => ({ order: (place * 7919) % 4001, text: `Row ${place}` }));
  const start = performance.now();
  for (let round = 0; round < 40; round++)
    JSON.parse(JSON.stringify(rows.toSorted((one, other) => one.order - other.order)));
  return performance.now() - start;
}

/** Prints what each measure says, why one couldn't be taken, and how fast the machine was. */
export default class Lines implements Reporter {
  onStdOut(chunk: string | Buffer, test?: TestCase): void {
    if (test) process.stdout.write(chunk);
  }

  /** Before any test, such as when the service doesn't start. */
  onError({ message }: TestError): void {
    process.stdout.write(`${message}\n`);
  }

  onTestEnd(test: TestCase, { status, error }: TestResult): void {
    if (status !== 'passed') process.stdout.write(`${test.title}: ${status}. ${error?.message ?? ''}\n`);
    process.stdout.write(`  (the machine: ${timeOfSameWork().toFixed(0)} ms for always the same work)\n`);
  }
}
