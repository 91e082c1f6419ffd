import type { Reporter, TestCase, TestError, TestResult } from '@playwright/test/reporter';
import { timeOfSameWork } from './same-work';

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
