import { config } from '../config';
import { texts } from '../localization';
import { openSection } from '../shell/navigation/open-section';
import type { Services } from '../shell/services';
import { LastItemCache } from '../shell/storage/last-item-cache';
import { createDirectoryService } from './directory-service';
import { doctorsIcon } from './list/icon';
import { ProtocolTabModule } from './protocols/tab/protocol-tab-module';
import { sectionOfProtocol } from './protocols/tab/tab-protocol';
import { protocolViews } from './protocols/views';
import { SearchModule } from './search/landing/search-module';
import { doctorsListView, doctorViews } from './views';

const APPS_ICON =
  'M4.5 3h5A1.5 1.5 0 0 1 11 4.5v5A1.5 1.5 0 0 1 9.5 11h-5A1.5 1.5 0 0 1 3 9.5v-5A1.5 1.5 0 0 1 4.5 3zM14.5 3h5A1.5 1.5 0 0 1 21 4.5v5a1.5 1.5 0 0 1-1.5 1.5h-5A1.5 1.5 0 0 1 13 9.5v-5A1.5 1.5 0 0 1 14.5 3zM4.5 13h5a1.5 1.5 0 0 1 1.5 1.5v5A1.5 1.5 0 0 1 9.5 21h-5A1.5 1.5 0 0 1 3 19.5v-5A1.5 1.5 0 0 1 4.5 13zM16 13h2v3h3v2h-3v3h-2v-3h-3v-2h3z';

export function registerDoctors(services: Services): void {
  services.shareList = new LastItemCache(services, 'shares', 'share');
  // The directory's service is included in the code that is loaded at the start, because it is small and the first
  // screen of most visits needs it.
  services.featureParts.add('directory', { load: async () => createDirectoryService });
  services.featureParts.add('doctors', {
    needs: ['directory', 'payments', 'profile'],
    load: async () => (await import('./services')).createDoctorServices,
  });
  services.featureParts.add('protocols', {
    needs: ['doctors'],
    load: async () => (await import('./protocols/services')).createProtocolServices,
  });
  services.viewService.registerViews([...doctorViews, ...protocolViews]);
  services.moduleService.register('search', new SearchModule(services));
  for (const protocol of config.tabProtocols) {
    const section = sectionOfProtocol(protocol.key);
    services.moduleService.register(section, new ProtocolTabModule(services, protocol, section));
  }
  services.profileRows.push({
    name: 'my-doctors',
    text: texts.myDoctors,
    icon: doctorsIcon,
    group: 'family',
    order: 10,
    isShown: () => !services.user.isShare,
    open: () => openDoctorsList(services),
  });
  services.profileRows.push({
    name: 'protocols-app',
    text: texts.apps,
    icon: APPS_ICON,
    group: 'person',
    order: 40,
    isOfParent: true,
    isShown: () => services.profileBindingService.homeViewModel.hasProtocols,
    open: () => services.profileBindingService.homeViewModel.addProtocol(),
  });
  registerPayloads(services);
  registerRequests(services);
  if (services.sectionService.currentSection === 'search') void askAhead(services);
}

/** Prefetches the directory, because the first screen needs it. A failure is ignored, because that screen requests the
 *  directory again and shows the error. */
async function askAhead(services: Services): Promise<void> {
  await services.featureParts.ready('directory');
  await services.verifiedDoctorService.loadLocationData().catch(() => {});
}

function openDoctorsList(services: Services): void {
  services.viewService.navigateToView(doctorsListView, async () => {
    const [{ DoctorsListViewModel }] = await Promise.all([
      import('./list/doctors-list-view-model'),
      services.featureParts.ready('doctors'),
    ]);
    const viewModel = new DoctorsListViewModel(services);
    void viewModel.load();
    return viewModel;
  });
}

/** Registers notifications about doctors and care protocols. The module of the profile handles them, because the
 *  profile shows both doctors and protocols. */
function registerPayloads({ moduleService, payloadTypes }: Services): void {
  const profile = () => moduleService.getModuleByName('profile');
  payloadTypes.register('doctorStatusChange', {
    process: (payload) => profile()?.processPendingMessage(payload),
    section: 'profile',
  });
  payloadTypes.register('protocolNotification', { process: (payload) => profile()?.processPendingMessage(payload) });
}

function registerRequests(services: Services): void {
  const { appRequests, moduleService } = services;
  /** Opens a care protocol. `path` has three parts, separated by "+": the protocol's key, the component of the protocol
   *  to open, and an argument for it. If the protocol has a section of its own in the application, the first part is
   *  "tab-" and the name of that section instead of the key. */
  const protocol = async (path: string) => {
    const parts = path.split('+');
    const section = /^tab-(.+)/.exec(parts[0]!)?.[1];
    const tab = section && moduleService.getModuleByName(section);
    if (tab instanceof ProtocolTabModule) {
      await openSection(services, section!, () => tab.navigateTo(parts));
      return;
    }
    await openSection(services, 'profile', async () => {
      await services.featureParts.ready('protocols');
      await services.protocolService.navigateToProtocol(parts);
    });
  };
  appRequests.register('protocol', protocol, { isAlone: true });
}
