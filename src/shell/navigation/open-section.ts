import type { ShellServices } from '../services';

type Needs = Pick<ShellServices, 'dialogs' | 'moduleService' | 'navigation' | 'sectionService' | 'viewService'>;

/** Brings the user to a section's first view from wherever they are, and goes on there with `goOn`. Whoever would lose
 *  something is asked first; when they stay, nothing follows. */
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
