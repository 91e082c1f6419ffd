import type { ShellServices } from '../services';

/** Brings the user to a section's first view from wherever they are. Resolves when it is shown. */
export async function openSection(
  { moduleService, navigation, sectionService }: Pick<ShellServices, 'moduleService' | 'navigation' | 'sectionService'>,
  section: string,
): Promise<void> {
  await moduleService.defaultViewReady;
  await navigation.goBackToFirstAndWait();
  sectionService.switchToSection(section);
  await moduleService.defaultViewReady;
}
