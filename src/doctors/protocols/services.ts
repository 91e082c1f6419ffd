/*
 * Creates the two protocol services, puts them on the shared `services` object and ties them to
 * app events. `appState` and `activeProfileService` must exist beforehand, because `bind` is
 * called at once.
 */
import type { Services } from '../../shell/services';
import { ProtocolOperations } from './protocol-operations';
import { ProtocolService } from './protocol-service';
import { showProtocolView } from './views';
import { addProtocolRoles } from './widgets/roles';

export function createProtocolServices(services: Services): void {
  services.protocolOperations = new ProtocolOperations(services);
  services.protocolService = new ProtocolService(services);
  services.appState.bind('running', () => void services.protocolService.followReturn());
  // An open protocol belongs to one person, so it is closed when another person is chosen.
  services.activeProfileService.bind('personChosen', () => {
    // Read only when a person is chosen, so both may be registered after this function has run.
    const { moduleService, sectionService } = services;
    if (sectionService.getOpenViews().includes(showProtocolView.elementId)) moduleService.navigateToDefaultView();
  });
  addProtocolRoles();
  const { protocolOperations, protocolService } = services;
  services.publicNames.ofClient({ protocolOperations, protocolService });
}
