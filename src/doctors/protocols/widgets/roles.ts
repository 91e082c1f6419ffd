import { role, roles } from '../../../widgets/roles';

/** Registers the widgets that only layouts of care protocols can use. */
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
