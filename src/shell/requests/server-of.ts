import type { ShellServices } from '../services';
import { createRestServices } from './create-rest-services';
import type { RestServices } from './rest-service';

/** The entity services for one person of the family, whoever is shown by the time that a request leaves. */
export function serverOf(person: string, { requests }: Pick<ShellServices, 'requests'>): RestServices {
  return createRestServices({
    requests: {
      apiUrl: (path) => requests.apiUrl(path),
      ajax: (url, options) => requests.ajax(url, { ...options, person }),
    },
  });
}
