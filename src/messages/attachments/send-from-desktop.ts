import type { DoctorRecord } from '../../doctors';
import type { DesktopUploadOptions } from '../../documents';
import type { Services } from '../../shell/services';

/** Opens the upload of large pictures from a computer. If the patient has a conversation with the doctor, the pictures
 *  are sent to it. */
export function sendFromDesktop(
  { moduleService }: Pick<Services, 'moduleService'>,
  { displayName, doctorId = '', shareId }: DoctorRecord,
  options?: DesktopUploadOptions,
): void {
  const recipient = shareId ? { shareId, displayName, doctorId } : undefined;
  void moduleService.getModuleByName('profile')?.navigateToDesktopUpload({ ...options, recipient });
}
