import { config } from '../../config';
import { stored } from '../storage/keys';

/** Returns the purpose for which the site has opened the page. The application then begins with the profile, but only
 *  once: a reload is an ordinary start. */
export function takeStartMode(): string {
  const mode = config.vemoraStartMode || stored.vemoraStartMode.read();
  if (!mode || stored.removeStartMode.read()) return '';
  stored.removeStartMode.write('true');
  stored.vemoraSection.write('profile');
  return mode;
}
