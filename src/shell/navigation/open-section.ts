import type { ShellServices } from '../services';

type Needs = Pick<ShellServices, 'dialogs' | 'moduleService' | 'navigation' | 'sectionService' | 'viewService'>;

/** Opens a section, then calls `goOn`. If unsaved entries would be lost, the user is asked first. */
export async function openSection(services: Needs, section: string, goOn?: () => unknown): Promise<void> {
  const { dialogs, moduleService, navigation, sectionService, viewService } = services;
  await moduleService.defaultViewReady;
  const leave = () =>
    void openSection(services, section, goOn).catch((error: unknown) => void dialogs.showMessage(error));
  if (viewService.holdSection(leave)) return;
  await navigation.goBackToFirstAndWait();
  sectionService.switchToSection(section);
  await moduleService.defaultViewReady;
  await goOn?.();
}
