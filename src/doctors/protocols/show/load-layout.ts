import { roles } from '../../../widgets/roles';

/** what most layouts have */
const WIDGETS = ['button', 'protocolpages', 'protocolproviders'];

/** Brings the compiler of markup along, so it stays a file of its own. The widgets come with it: an app whose screen was
 *  fetched in advance opens without a connection. */
export async function loadLayout() {
  const [layout] = await Promise.all([import('./ProtocolLayout.vue'), ...WIDGETS.map((name) => roles[name]!.load())]);
  return layout;
}
