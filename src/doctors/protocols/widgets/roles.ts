import { role, roles } from '../../../widgets/roles';

/** What the layouts of care protocols may name beside the widgets of all markup. */
export function addProtocolRoles(): void {
  roles.protocolform = role(() => import('./ProtocolForm.vue'), { componentId: String, startButton: Boolean });
  roles.protocolpages = role(
    () => import('./ProtocolPages.vue'),
    { componentId: String, startButton: Boolean, closeOnBack: Boolean, stretched: Boolean },
    ['pages'],
  );
  roles.protocolproviders = role(() => import('./ProtocolProviders.vue'), { componentId: String, insert: String }, [
    'provider',
  ]);
}
