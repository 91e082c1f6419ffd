import { addNames } from '../shell/helpers/add-names';
import type { Services } from '../shell/services';
import type { ProtocolCatalogEntry } from './protocols/model/installed-protocol';

/** Adds the fields `isInstalled` and `currentViewId`, which only scripts of clinics read. */
export function publishForScripts({ protocolService, viewService: { viewsById } }: Services): void {
  const getAllProtocols = protocolService.getAllProtocols.bind(protocolService);
  const withState = (entry: ProtocolCatalogEntry) =>
    Object.defineProperty({ ...entry }, 'isInstalled', {
      enumerable: true,
      get: () => Boolean(protocolService.installedProtocols?.some(({ protocolKey }) => protocolKey === entry.key)),
    });
  protocolService.getAllProtocols = async () => (await getAllProtocols()).map(withState);
  addNames(protocolService, {
    /** id of the view that shows the open protocol */
    get currentViewId() {
      const { currentViewModel } = protocolService;
      return currentViewModel && Reflect.ownKeys(viewsById).find((id) => viewsById[id]!.viewModel === currentViewModel);
    },
  });
}
