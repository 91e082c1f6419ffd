import { WhiteLabelEventEmitter } from '../../shell/hooks/white-label-events';
import { openSection } from '../../shell/navigation/open-section';
import type { Services } from '../../shell/services';
import { takeDoctorCookies } from './doctor-cookies';

/** What leads into the conversations: requests of the site, and the links of doctors, clinics and partners. Their code
 *  comes with the first one. */
export function registerLinks(services: Services): void {
  const { appRequests } = services;
  const open = async <Module>(load: () => Promise<Module>, goOn: (module: Module) => unknown): Promise<void> => {
    // A link is opened once all that it needs has arrived.
    const ready = services.featureParts.ready('messages').then(() => services.messageController.fetchConversation());
    const loading = Promise.all([load(), ready]);
    await Promise.all([loading, openSection(services, 'messages', async () => goOn((await loading)[0]))]);
  };
  appRequests.register('open-unread-messages', () => openSection(services, 'messages'));
  appRequests.register(
    '/viewdoctor/',
    (token, link) =>
      open(
        () => import('./doctor-links'),
        ({ DoctorLinks }) => new DoctorLinks(services).open(token, link),
      ),
    { onWeb: takeDoctorCookies },
  );
  appRequests.register('join-group', (code) =>
    open(
      () => import('../groups/join-group-service'),
      ({ JoinGroupService }) => new JoinGroupService(services).checkJoinGroup(code),
    ),
  );
  appRequests.register('code-connect', (code) =>
    open(
      () => import('./code-connect-service'),
      ({ CodeConnectService }) => new CodeConnectService(services).checkCodeConnect(code),
    ),
  );
  appRequests.register('open-share', (shareId) =>
    open(
      async () => {},
      () => services.messageController.openThreadView(shareId),
    ),
  );
  appRequests.register('new-case', (operation) =>
    open(
      () => import('./case-request'),
      ({ CaseRequest }) => new CaseRequest(services).start(operation),
    ),
  );
  // The service has done it already.
  appRequests.register('email-verified', () => {});
  appRequests.register('custom-request', (customRequest) =>
    WhiteLabelEventEmitter.Get().trigger('appRequest.customRequest', { customRequest }),
  );
}
