import { date, filledText, flag, kept, listOf, record, type Shapes, text, whole } from '../http/shape';

const times = { dateCreated: date, dateUpdated: date };
const span = { isActive: flag, ...times, dateCompleted: date };
const severity = whole(1, 5);
const histories = { oldNames: kept, oldSeverities: kept };

const recurrence = record(
  {
    patternType: whole(0, 2),
    dailyType: whole(1, 2),
    days: whole(1, 9999),
    weeks: whole(1, 9999),
    rangeType: whole(1, 2),
    endAfter: whole(0, 999),
    endBy: date,
    weeklyDays: listOf(whole(0, 6)),
  },
  ['weeklyDays'],
);

/** Fields of each kind of health record, with checks for the values in requests. Each key is also the name of the kind
 *  in request paths. */
export const recordFields = {
  // The name is empty if the patient doesn't know what the condition is.
  condition: { name: text, severity, ...span, symptoms: kept, notes: kept, ...histories },
  symptom: { name: filledText, severity, ...span, ...histories },
  note: { text: filledText, type: whole(1, 1), ...times },
  treatment: {
    conditionId: kept,
    conditionName: kept,
    conditionDateCreated: kept,
    details: kept,
    isActive: kept,
    dateCreated: kept,
    dateUpdated: kept,
    dateCompleted: kept,
    items: kept,
  },
  treatmentItem: {
    _id: text,
    name: filledText,
    type: whole(1, 5),
    ...span,
    scheduledTimes: listOf(date),
    recurrence,
    symptoms: listOf(record({ symptomId: text, symptomName: text }, ['symptomId'])),
    pastTimes: listOf(
      record({ isOnTime: flag, isSkipped: flag, assignedDate: date }, ['isOnTime', 'isSkipped', 'assignedDate']),
    ),
  },
  action: { type: kept, date: kept, details: kept },
  treatmentEfficiency: {
    conditionId: kept,
    conditionName: kept,
    isActive: kept,
    dateStarted: kept,
    dateCompleted: kept,
    treatmentItemName: kept,
    efficiency: kept,
    isDirect: kept,
    days: kept,
    severityDelta: kept,
    symptomNames: kept,
  },
} satisfies Record<string, Shapes>;

/** Fields that a new health record must have. */
export const neededFields = {
  condition: ['name'],
  symptom: ['name'],
  note: ['text'],
  // The application must not add treatments itself, because the service creates one with each condition. So every
  // request to add a treatment is refused. This list requires `conditionId`, and `recordFields` refuses any request
  // that contains `conditionId`.
  treatment: ['conditionId'],
  treatmentItem: ['name'],
};
