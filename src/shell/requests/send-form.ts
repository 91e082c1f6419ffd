import type { ShellServices } from '../services';
import type { ApiPath } from './operations';
import { RequestError } from './request-error';

/** milliseconds without any progress */
const PATIENCE = 60_000;

interface FormOptions {
  /** takes the part that has left the device, from 0 to 1 */
  onProgress?: (part: number) => void;
  patience?: number;
  /** whom of the family it is about, if not whoever is shown */
  person?: string;
}

/** Sends a form and says how far it is, which other requests can't. Large files over a slow line may take long: it is
 *  given up only when nothing moves any more. */
export async function sendForm<Reply>(
  { requests, user }: Pick<ShellServices, 'requests' | 'user'>,
  path: ApiPath,
  form: FormData,
  { onProgress, patience = PATIENCE, person }: FormOptions = {},
): Promise<Reply> {
  const address = requests.apiUrl(path);
  const headers = requests.headersFor(address, true, person);
  // Somebody else may have signed in beside this page: then the form would join their records.
  await user.recognized();
  const request = new XMLHttpRequest();
  request.open('POST', address);
  for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
  return new Promise<Reply>((resolve, reject) => {
    let timer: ReturnType<typeof setTimeout>;
    let isTimeout = false;
    const wait = () => {
      clearTimeout(timer);
      timer = setTimeout(() => {
        isTimeout = true;
        request.abort();
      }, patience);
    };
    request.upload.onprogress = ({ loaded, total }) => {
      wait();
      if (total) onProgress?.(loaded / total);
    };
    request.onloadend = () => {
      clearTimeout(timer);
      const { status, responseText: replyText } = request;
      if (status >= 200 && status < 300) resolve(readReply(replyText));
      else reject(RequestError.of({ status, replyText, isTimeout }));
    };
    wait();
    request.send(form);
  });
}

/** Nothing for a reply that holds nothing readable. */
function readReply<Reply>(text: string): Reply {
  try {
    return JSON.parse(text);
  } catch {
    return undefined as Reply;
  }
}
