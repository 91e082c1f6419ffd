import { parseJson } from '../../shell/storage/stored-value';
import { pageValues } from '../page-values';
import type { SignInServices } from '../services';
import { ReplyError, ServerTextError } from '../sign-in-error';
import type { EssentialsData } from './form-data';

interface Verdict {
  hasError?: boolean;
  /** in the language of the page */
  message?: string;
}

/** Lets the service check what was entered. Fails with its text when something is wrong. */
export async function checkEssentials(data: EssentialsData, server: SignInServices['server']): Promise<void> {
  refuse(await server.sendRequest<Verdict>('validateEssentials', 'POST', data));
}

/** Saves what somebody with an account has entered. */
export async function updateEssentials(
  data: EssentialsData & { signatureData?: object },
  { privateKeys, server }: Pick<SignInServices, 'privateKeys' | 'server'>,
): Promise<void> {
  const { loginForms, formSkipToken } = pageValues;
  const privateKey = privateKeys.read()?.privateKey ?? '';
  try {
    await server.sendRequest('essentials', 'PUT', { ...data, privateKey, loginForms, formSkipToken });
  } catch (error) {
    if (!(error instanceof ReplyError)) throw error;
    const { responseText, status } = error.xhr;
    // Whatever a success says, the data is saved.
    if (status >= 200 && status < 300) return;
    if (status === 400) refuse(parseJson<Verdict>(responseText));
    throw error;
  }
}

function refuse(verdict?: Verdict): void {
  if (verdict?.hasError) throw new ServerTextError(verdict.message ?? '');
}
