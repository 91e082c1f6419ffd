import type { DoctorRecord } from '../../doctors';
import type { DesktopUploadOptions } from '../../documents';
import type { Services } from '../../shell/services';

/** Opens the screen for sending large pictures from a computer. */
export function sendFromDesktop(
  { moduleService }: Pick<Services, 'moduleService'>,
  { displayName, doctorId = '', shareId }: DoctorRecord,
  options?: DesktopUploadOptions,
): void {
  const recipient = shareId ? { shareId, displayName, doctorId } : undefined;
  void moduleService.getModuleByName('profile')?.navigateToDesktopUpload({ ...options, recipient });
}
