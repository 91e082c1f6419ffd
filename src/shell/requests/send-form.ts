import type { ShellServices } from '../services';
import type { ApiPath } from './operations';
import { RequestError } from './request-error';

/** milliseconds without progress after which an upload is given up */
const PATIENCE = 60_000;

interface FormOptions {
  /** called with the part that has been uploaded, from 0 to 1 */
  onProgress?: (part: number) => void;
  patience?: number;
  /** id of the family member whom the form is about, by default the one shown */
  person?: string;
}

export async function sendForm<Reply>(
  { requests, user }: Pick<ShellServices, 'requests' | 'user'>,
  path: ApiPath,
  form: FormData,
  { onProgress, patience = PATIENCE, person }: FormOptions = {},
): Promise<Reply> {
  const address = requests.apiUrl(path);
  const headers = requests.headersFor(address, true, person);
  // Sends nothing if another user has signed in in another window. The form would otherwise be added to that user's
  // records.
  await user.recognized();
  // `fetch` can't report the progress of an upload.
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

/** Returns undefined if the reply isn't valid JSON. */
function readReply<Reply>(text: string): Reply {
  try {
    return JSON.parse(text);
  } catch {
    return undefined as Reply;
  }
}
