import type { DoctorRecord } from '../../doctors';
import { stored } from '../../shell/storage/keys';

const { customDoctorId, customGroupCode, customIsIsolated, customIsolationName } = stored;

/** Stores whether the patient now sees only doctors of this doctor's clinic. Returns whether the directory of doctors
 *  must be loaded again. */
export function updateIsolation({ assets, doctorId }: Pick<DoctorRecord, 'assets' | 'doctorId'>): boolean {
  const wasIsolated = customIsIsolated.read() === 'true';
  if (!assets?.isIsolated) {
    for (const value of [customIsIsolated, customGroupCode, customIsolationName, customDoctorId]) value.remove();
    return wasIsolated;
  }
  customIsIsolated.write('true');
  const changes = (
    [
      [customGroupCode, assets.groupCode],
      [customIsolationName, assets.isolationName],
      [customDoctorId, doctorId],
    ] as const
  ).map(([value, now = '']) => {
    const before = value.read() ?? '';
    value.write(now);
    return before !== now;
  });
  return !wasIsolated || changes.includes(true);
}
