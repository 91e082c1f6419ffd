import { config } from '../../config';
import { stored } from '../storage/keys';

/** Returns the purpose for which the site has opened the page, such as "book". */
export function takeStartMode(): string {
  const mode = config.vemoraStartMode || stored.vemoraStartMode.read();
  if (!mode || stored.removeStartMode.read()) return '';
  // After a reload, the page starts without this purpose.
  stored.removeStartMode.write('true');
  stored.vemoraSection.write('profile');
  return mode;
}
