import { roles } from '../../../widgets/roles';
import type { ProtocolMeta } from '../model/installed-protocol';

/** Loads the component that draws a protocol's layout, and the widgets in that layout. */
export async function loadLayout({ layout, templates = '' }: Pick<ProtocolMeta, 'layout' | 'templates'>) {
  const isNamed = (role: string) => role === 'button' || `${templates}${layout}`.includes(`data-role="${role}"`);
  const widgets = Object.keys(roles).filter(isNamed);
  // `ProtocolLayout` is loaded on demand, because it includes the large markup compiler.
  const [screen] = await Promise.all([import('./ProtocolLayout.vue'), ...widgets.map((role) => roles[role]!.load())]);
  return screen;
}
