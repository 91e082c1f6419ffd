import { wait } from '../../helpers/wait';
import type { ShellServices } from '../../services';

const DELAY = 500;

/** Lets the start settle before the user is asked something. */
export async function askAfterStart({ dialogs }: Pick<ShellServices, 'dialogs'>, question: string): Promise<boolean> {
  await wait(DELAY);
  return dialogs.showConfirm(question);
}
