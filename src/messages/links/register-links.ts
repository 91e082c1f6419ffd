import { WhiteLabelEventEmitter } from '../../shell/hooks/white-label-events';
import { openSection } from '../../shell/navigation/open-section';
import type { Services } from '../../shell/services';
import { readDoctorCookies } from './doctor-cookies';

/** What leads into the conversations: requests of the site, and the links of doctors, clinics and partners. Their code
 *  comes with the first one. */
export function registerLinks(services: Services): void {
  const { appRequests } = services;
  const open = async <Module>(load: () => Promise<Module>): Promise<Module> => {
    const [module] = await Promise.all([
      load(),
      openSection(services, 'messages'),
      services.featureParts.ready('messages'),
    ]);
    return module;
  };
  appRequests.register('open-unread-messages', () => openSection(services, 'messages'));
  appRequests.register(
    '/viewdoctor/',
    async (token, link) => {
      const { DoctorLinks } = await open(() => import('./doctor-links'));
      await new DoctorLinks(services).open(token, link);
    },
    { onWeb: readDoctorCookies },
  );
  appRequests.register('join-group', async (code) => {
    const { JoinGroupService } = await open(() => import('../groups/join-group-service'));
    await new JoinGroupService(services).checkJoinGroup(code);
  });
  appRequests.register('code-connect', async (code) => {
    const { CodeConnectService } = await open(() => import('./code-connect-service'));
    await new CodeConnectService(services).checkCodeConnect(code);
  });
  appRequests.register('open-share', async (shareId) => {
    await open(async () => {});
    await services.messageController.openThreadView(shareId);
  });
  appRequests.register('new-case', async (operation) => {
    const { CaseRequest } = await open(() => import('./case-request'));
    await new CaseRequest(services).start(operation);
  });
  // The service has done it already.
  appRequests.register('email-verified', () => {});
  appRequests.register('custom-request', (customRequest) =>
    WhiteLabelEventEmitter.Get().trigger('appRequest.customRequest', { customRequest }),
  );
}
