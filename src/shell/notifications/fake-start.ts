import { fakeServices } from '../fake-services';
import type { SectionModule } from '../navigation/module-service';
import type { Services } from '../services';
import { PayloadTypes } from './payloads';

/** For tests: registers a feature, and notes in `reached` what the feature calls when a notification arrives. */
export function startFeature(register: (services: Services) => void, more: Parameters<typeof fakeServices>[0] = {}) {
  const reached: string[] = [];
  const modules: Record<string, SectionModule> = {};
  const payloadTypes = new PayloadTypes();
  const moduleOfAnother = (name: string) => new Proxy({}, { get: () => () => void reached.push(name) });
  const services = fakeServices({
    accountActions: { accountRows: [] },
    activeProfileService: { bind: () => () => {} },
    appRequests: { register: () => {} },
    appState: { bind: () => () => {} },
    cacheService: { invalidate: (key) => void reached.push(`cached ${key}`) },
    featureParts: { add: () => {}, ready: async () => {} },
    moduleService: {
      register(name, module) {
        modules[name] = Object.assign(module, { refresh: () => void reached.push(name) });
      },
      getModuleByName: (name: string) => modules[name] ?? moduleOfAnother(name),
      endRegistration: () => {},
    },
    messageController: { processPendingMessage: async () => void reached.push('messages') },
    payloadTypes,
    profileRows: [],
    publicNames: { ofClient: () => {}, ofCore: () => {}, ofPage: () => {}, ofVemo: () => {} },
    reports: {
      trackError(error) {
        throw error;
      },
    },
    user: { id: '1' },
    userStart: { ready: new Promise(() => {}) },
    sectionService: { currentSection: undefined },
    viewService: { isBound: () => false, registerViews: () => {} },
    ...more,
  });
  register(services);
  /** Sends a notification. Resolves with the names of the services that were called, and with the section that a tap on
   *  the notification opens. */
  const send = async (type: string) => {
    reached.length = 0;
    const handler = payloadTypes.get(type)!;
    await handler.process?.({ type, shareId: '1' });
    return [[...reached], handler.section];
  };
  return { payloadTypes, reached, send };
}
