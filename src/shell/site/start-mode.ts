import { config } from '../../config';
import { stored } from '../storage/keys';

/** Returns the purpose for which the site has opened the page, such as "book", or an empty text. If there is a purpose,
 *  the application starts in the profile. A reload of the page is an ordinary start. */
export function takeStartMode(): string {
  const mode = config.vemoraStartMode || stored.vemoraStartMode.read();
  if (!mode || stored.removeStartMode.read()) return '';
  stored.removeStartMode.write('true');
  stored.vemoraSection.write('profile');
  return mode;
}
