import { roles } from '../../../widgets/roles';
import type { ProtocolMeta } from '../model/installed-protocol';

/** Loads the component that draws a protocol's layout, and the widgets used in that layout, so that the protocol opens
 *  later without a connection. The component is in a file of its own, because it includes the large markup compiler. */
export async function loadLayout({ layout, templates = '' }: Pick<ProtocolMeta, 'layout' | 'templates'>) {
  const isNamed = (role: string) => role === 'button' || `${templates}${layout}`.includes(`data-role="${role}"`);
  const widgets = Object.keys(roles).filter(isNamed);
  const [screen] = await Promise.all([import('./ProtocolLayout.vue'), ...widgets.map((role) => roles[role]!.load())]);
  return screen;
}
