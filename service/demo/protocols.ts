import { installProtocol } from '../protocols/installed';
import { newId, type Patient } from '../world';
import { daysAgo } from './texts';

/** Upper and lower value, one a day, oldest first. They end where the vital signs do. */
const MEASURED = [
  [141, 89],
  [139, 88],
  [140, 86],
  [136, 87],
  [137, 85],
  [133, 86],
  [134, 83],
  [131, 84],
  [130, 82],
  [128, 81],
];

/** Two weeks after the doctor has recommended it, the diary shows that the treatment works. */
export function addProtocols(patient: Patient): void {
  const diary = installProtocol(patient, 'blood-pressure');
  diary.clientItems = MEASURED.map(([systolic, diastolic], index) => ({
    id: newId(),
    type: 'data',
    dateCreated: daysAgo(MEASURED.length - index, 8, 10),
    language: patient.language,
    systolic,
    diastolic,
  }));
}
