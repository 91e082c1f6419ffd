import type { Services } from '../../shell/services';
import { ProtocolOperations } from './protocol-operations';
import { ProtocolService } from './protocol-service';
import { addProtocolRoles } from './widgets/roles';

export function createProtocolServices(services: Services): void {
  services.protocolOperations = new ProtocolOperations(services);
  services.protocolService = new ProtocolService(services);
  services.appState.bind('running', () => void services.protocolService.followReturn());
  addProtocolRoles();
  const { protocolOperations, protocolService } = services;
  services.publicNames.ofClient({ protocolOperations, protocolService });
}
