import { roles } from '../../../widgets/roles';
import type { ProtocolMeta } from '../model/installed-protocol';

/** Brings the compiler of markup along, so it stays a file of its own. The widgets that the layout names come with it: an
 *  app whose screen was fetched in advance opens without a connection. */
export async function loadLayout({ layout, templates = '' }: Pick<ProtocolMeta, 'layout' | 'templates'>) {
  const isNamed = (role: string) => role === 'button' || `${templates}${layout}`.includes(`data-role="${role}"`);
  const widgets = Object.keys(roles).filter(isNamed);
  const [screen] = await Promise.all([import('./ProtocolLayout.vue'), ...widgets.map((role) => roles[role]!.load())]);
  return screen;
}
