import { roles } from '../../../widgets/roles';
import type { ProtocolMeta } from '../model/installed-protocol';

/** Loads the screen for layouts with the widgets that this layout uses, so that it later opens without a connection.
 *  The screen includes the large markup compiler, so it is a file of its own. */
export async function loadLayout({ layout, templates = '' }: Pick<ProtocolMeta, 'layout' | 'templates'>) {
  const isNamed = (role: string) => role === 'button' || `${templates}${layout}`.includes(`data-role="${role}"`);
  const widgets = Object.keys(roles).filter(isNamed);
  const [screen] = await Promise.all([import('./ProtocolLayout.vue'), ...widgets.map((role) => roles[role]!.load())]);
  return screen;
}
