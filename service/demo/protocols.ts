import { installProtocol } from '../protocols/installed';
import { newId, type Patient } from '../world';
import { daysAgo } from './texts';
import { LATEST_PRESSURES } from './vitals';

/** Installs the blood pressure diary, whose entries show that the treatment works. */
export function addProtocols(patient: Patient): void {
  const diary = installProtocol(patient, 'blood-pressure');
  diary.clientItems = LATEST_PRESSURES.map(([systolic, diastolic], index) => ({
    id: newId(),
    type: 'data',
    dateCreated: daysAgo(LATEST_PRESSURES.length - index, 7, 30),
    language: patient.language,
    systolic,
    diastolic,
  }));
}
