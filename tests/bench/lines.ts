import type { Reporter, TestCase, TestError, TestResult } from '@playwright/test/reporter';
import { timeOfSameWork } from './same-work';

/** Prints the result of each measurement, the reason if one has failed, and the speed of the machine. */
export default class Lines implements Reporter {
  onStdOut(chunk: string | Buffer, test?: TestCase): void {
    if (test) process.stdout.write(chunk);
  }

  /** Called for errors outside a test, for example if the service doesn't start. */
  onError({ message }: TestError): void {
    process.stdout.write(`${message}\n`);
  }

  onTestEnd(test: TestCase, { status, error }: TestResult): void {
    if (status !== 'passed') process.stdout.write(`${test.title}: ${status}. ${error?.message ?? ''}\n`);
    process.stdout.write(`  (the machine: ${timeOfSameWork().toFixed(0)} ms for always the same work)\n`);
  }
}
