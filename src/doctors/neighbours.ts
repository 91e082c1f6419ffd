import type { SectionModules } from '../shell/navigation/module-registry';
import type { Services } from '../shell/services';

type Modules = Pick<Services, 'moduleService'>;

/** Returns the module of conversations, for the screens of doctors. */
export const conversations = ({ moduleService }: Modules): SectionModules['messages'] =>
  moduleService.getModuleByName('messages')!;

/** Continues in the conversations: calls `way` with their module. This can take a while, because the module loads most
 *  of its code only when it is needed. If `way` fails, the user sees an error. */
export function goOnInMessages(
  services: Pick<Services, 'dialogs' | 'moduleService' | 'navigation'>,
  way: (messages: SectionModules['messages']) => Promise<unknown>,
): void {
  const going = services.navigation.guardSlowOpening(way(conversations(services)));
  going.catch((error) => services.dialogs.showMessage(error));
}
