import type { SectionModules } from '../shell/navigation/module-registry';
import type { Services } from '../shell/services';

type Modules = Pick<Services, 'moduleService'>;

/** Returns the module of conversations, for the screens of doctors. */
export const conversations = ({ moduleService }: Modules): SectionModules['messages'] =>
  moduleService.getModuleByName('messages')!;

/** Takes the user from a screen of doctors to the conversations. `way` gets the module of the conversations and opens
 *  the view that the user wants. If `way` fails, the user sees an error. */
export function goOnInMessages(
  services: Pick<Services, 'dialogs' | 'moduleService' | 'navigation'>,
  way: (messages: SectionModules['messages']) => Promise<unknown>,
): void {
  // This can take a while, because the module loads most of its code only when it is needed.
  const going = services.navigation.guardSlowOpening(way(conversations(services)));
  going.catch((error) => services.dialogs.showMessage(error));
}
