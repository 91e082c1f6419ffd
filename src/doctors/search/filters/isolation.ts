import { format, getLanguageText, texts } from '../../../localization';
import type { Services } from '../../../shell/services';
import { stored } from '../../../shell/storage/keys';

type Needs = Pick<Services, 'dialogs' | 'featureParts' | 'verifiedDoctorService' | 'viewService'>;

/** View models that show whether the patient sees only the doctors of one clinic. */
interface Isolated {
  refreshIsolationState?(): void;
  reloadLocationData?(): unknown;
}

/** Returns whether the patient sees only the doctors of one clinic, and the name of that clinic. */
export const readIsolation = () => ({
  isIsolatedMode: stored.customIsIsolated.read() === 'true',
  isolationName: getLanguageText(stored.customIsolationName.read()) || texts.currentHospital,
});

/** Lets the patient leave the clinic's own directory. Resolves with false if the patient stays. */
export async function leaveIsolation({ dialogs, featureParts, ...services }: Needs): Promise<boolean> {
  const { isolationName } = readIsolation();
  if (!(await dialogs.showConfirm(format(texts.exitCurrentHospital, isolationName)))) return false;
  const { customDoctorId, customGroupCode, customIsIsolated, customIsolationName } = stored;
  for (const value of [customIsIsolated, customGroupCode, customIsolationName, customDoctorId]) value.remove();
  await featureParts.ready('directory');
  // The directory in memory has only the clinic's doctors.
  services.verifiedDoctorService.clearLocationData();
  for (const element of ['#tabstrip-search', '#tabstrip-messages']) {
    const screen = services.viewService.getViewById(element)?.viewModel as Isolated | undefined;
    screen?.refreshIsolationState?.();
    void screen?.reloadLocationData?.();
  }
  return true;
}
