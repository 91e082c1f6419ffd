/*
 * Connects named application requests to the messages section. Requests that need fetched
 * conversations go through `open`, which loads them, and usually a lazily imported module, while
 * the section opens, and then runs the request's own step. The others open the section directly,
 * trigger an event or do nothing.
 */
import { WhiteLabelEventEmitter } from '../../shell/hooks/white-label-events';
import { openSection } from '../../shell/navigation/open-section';
import type { Services } from '../../shell/services';
import { takeDoctorCookies } from './doctor-cookies';

/** Registers the requests that the messages section handles, such as a doctor's link. */
export function registerLinks(services: Services): void {
  const { appRequests } = services;
  const open = async <Module>(load: () => Promise<Module>, goOn: (module: Module) => unknown): Promise<void> => {
    // Loads everything that the link needs before `goOn` opens it.
    const ready = services.featureParts.ready('messages').then(() => services.messageController.fetchConversation());
    const loading = Promise.all([load(), ready]);
    // The section starts to open without waiting for `loading`. Only the callback waits, so `goOn`
    // never runs before `fetchConversation` has finished. Listing `loading` here as well makes
    // `open` reject when loading fails, even if the callback is never called.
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
  // No module is needed, so `load` resolves to nothing, but `openThreadView` still waits for the
  // fetched conversations.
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
  // Nothing is left to do, because the service has already confirmed the email address.
  appRequests.register('email-verified', () => {});
  appRequests.register('custom-request', (customRequest) =>
    WhiteLabelEventEmitter.Get().trigger('appRequest.customRequest', { customRequest }),
  );
}
