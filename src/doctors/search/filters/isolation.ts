import { format, getLanguageText, texts } from '../../../localization';
import type { Services } from '../../../shell/services';
import { stored } from '../../../shell/storage/keys';

type Needs = Pick<Services, 'dialogs' | 'featureParts' | 'verifiedDoctorService' | 'viewService'>;

/** Screens that say in which clinic the patient is. */
interface Isolated {
  refreshIsolationState?(): void;
  reloadLocationData?(): unknown;
}

/** Whether the patient has come through a clinic that shows only its own doctors, and what it is called. */
export const readIsolation = () => ({
  isIsolatedMode: stored.customIsIsolated.read() === 'true',
  isolationName: getLanguageText(stored.customIsolationName.read()) || texts.currentHospital,
});

/** Asks, and then opens the whole directory again. Answers false for a patient who stays. */
export async function leaveIsolation({ dialogs, featureParts, ...services }: Needs): Promise<boolean> {
  const { isolationName } = readIsolation();
  if (!(await dialogs.showConfirm(format(texts.exitCurrentHospital, isolationName)))) return false;
  const { customDoctorId, customGroupCode, customIsIsolated, customIsolationName } = stored;
  for (const value of [customIsIsolated, customGroupCode, customIsolationName, customDoctorId]) value.remove();
  await featureParts.ready('directory');
  // What was read is the clinic's, also where no landing reads anew.
  services.verifiedDoctorService.clearLocationData();
  for (const element of ['#tabstrip-search', '#tabstrip-messages']) {
    const screen = services.viewService.getViewById(element)?.viewModel as Isolated | undefined;
    screen?.refreshIsolationState?.();
    void screen?.reloadLocationData?.();
  }
  return true;
}
