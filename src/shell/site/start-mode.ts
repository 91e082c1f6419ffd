import { config } from '../../config';
import { stored } from '../storage/keys';

/** What the site started the page for. It leads to the profile once; a reload is a start like any other. */
export function takeStartMode(): string {
  const mode = config.vemoraStartMode || stored.vemoraStartMode.read();
  if (!mode || stored.removeStartMode.read()) return '';
  stored.removeStartMode.write('true');
  stored.vemoraSection.write('profile');
  return mode;
}
