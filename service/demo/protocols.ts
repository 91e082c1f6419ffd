import { installProtocol } from '../protocols/installed';
import { newId, type Patient } from '../world';
import { daysAgo } from './texts';

/** Upper and lower value, one a day, oldest first. */
const MEASURED = [
  [152, 94],
  [149, 93],
  [151, 90],
  [146, 91],
  [147, 88],
  [143, 89],
  [144, 86],
  [139, 87],
  [141, 85],
  [136, 84],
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
