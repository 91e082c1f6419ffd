import type { SectionModules } from '../shell/navigation/module-registry';
import type { Services } from '../shell/services';

type Modules = Pick<Services, 'moduleService'>;

/** What the screens of doctors ask of the conversations. */
export const conversations = ({ moduleService }: Modules): SectionModules['messages'] =>
  moduleService.getModuleByName('messages')!;

/** Goes on in the conversations. Their code may still be on its way, or not come at all. */
export function goOnInMessages(
  services: Pick<Services, 'dialogs' | 'moduleService' | 'navigation'>,
  way: (messages: SectionModules['messages']) => Promise<unknown>,
): void {
  const going = services.navigation.guardSlowOpening(way(conversations(services)));
  going.catch((error) => services.dialogs.showMessage(error));
}
