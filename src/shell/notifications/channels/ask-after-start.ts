import { wait } from '../../helpers/wait';
import type { ShellServices } from '../../services';

const DELAY = 500;

/** Asks a question after half a second, so that it doesn't disturb the start. Resolves with whether the user agrees. */
export async function askAfterStart({ dialogs }: Pick<ShellServices, 'dialogs'>, question: string): Promise<boolean> {
  await wait(DELAY);
  return dialogs.showConfirm(question);
}
