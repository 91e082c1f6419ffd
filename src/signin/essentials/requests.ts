import { parseJson } from '../../shell/storage/stored-value';
import { pageValues } from '../page-values';
import type { SignInServices } from '../services';
import { ReplyError, ServerTextError } from '../sign-in-error';
import type { EssentialsData } from './form-data';

interface Verdict {
  hasError?: boolean;
  /** text in the page's language */
  message?: string;
}

/** Lets the service check the entered data. If something is wrong, rejects with the message that the service
 *  returns. */
export async function checkEssentials(data: EssentialsData, server: SignInServices['server']): Promise<void> {
  refuse(await server.sendRequest<Verdict>('validateEssentials', 'POST', data));
}

/** Saves the data of a person who already has an account. */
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
    // A successful status means that the data is saved, even if the response can't be parsed.
    if (status >= 200 && status < 300) return;
    if (status === 400) refuse(parseJson<Verdict>(responseText));
    throw error;
  }
}

function refuse(verdict?: Verdict): void {
  if (verdict?.hasError) throw new ServerTextError(verdict.message ?? '');
}
