import { format, texts } from '../../../localization';
import { getDecodedValue } from '../../../shell/helpers/character-references';
import type { HistoryAction } from '../../model/history';
import type { Severity } from '../../model/severity';

/** Line of text. A number in it is a severity, and is shown as its coloured name. */
export type Words = (string | Severity)[];

export type Change = 'added' | 'changed' | 'increased' | 'decreased' | 'completed' | 'accepted' | 'skipped';

export interface ActionRow {
  change: Change;
  caption: Words;
  lines: Words[];
  /** severity that gives the icon its colour */
  severity?: Severity;
}

type Details = HistoryAction['details'];

const nameOf = (name = '') => getDecodedValue(name);
const known = (name?: string) => nameOf(name) || texts.unknownCondition;

const created = (caption: string, name: string, severity?: Severity): ActionRow => ({
  change: 'added',
  caption: [caption],
  lines: [[name], ...(severity ? [[`${texts.severity}: `, severity]] : [])],
  severity,
});

const renamed = (caption: string, { oldName, newName }: Details): ActionRow => ({
  change: 'changed',
  caption: [caption],
  lines: [[format(texts.fromTo, known(oldName), known(newName))]],
});

const rated = ({ newSeverity, oldSeverity }: Details, ...lines: Words[]): ActionRow => ({
  change: newSeverity! > oldSeverity! ? 'increased' : 'decreased',
  // The placeholders can be in any order, because some languages name the new severity before the old one.
  caption: texts.severityChanged
    .split(/(\{\d\})/)
    .map((part) => (part === '{0}' ? oldSeverity! : part === '{1}' ? newSeverity! : part)),
  lines,
  severity: newSeverity,
});

const row = (change: Change, caption: string, line: string): ActionRow => ({
  change,
  caption: [caption],
  lines: [[line]],
});
const quoted = (name?: string) => `"${known(name)}"`;

/** Functions that return the row for an event. The key is the number of the event's type. Events of other types aren't
 *  shown. */
const rows: Record<number, (details: Details) => ActionRow> = {
  10: ({ conditionName, conditionSeverity }) =>
    created(texts.conditionCreated, known(conditionName), conditionSeverity),
  20: (details) => renamed(texts.conditionNameChanged, details),
  30: (details) => rated(details),
  40: ({ conditionName }) => row('completed', texts.conditionCompleted, quoted(conditionName)),
  50: ({ symptomName, symptomSeverity }) => created(texts.symptomAdded, nameOf(symptomName), symptomSeverity),
  60: (details) => renamed(texts.symptomNameChanged, details),
  // Adds the symptom's name, because a condition can have several symptoms.
  70: (details) => rated(details, [nameOf(details.symptomName)]),
  80: ({ symptomName }) => row('completed', texts.symptomCompleted, quoted(symptomName)),
  110: ({ treatmentItemName }) => row('added', texts.treatmentAdded, nameOf(treatmentItemName)),
  120: ({ treatmentItemName }) => row('accepted', texts.treatmentAccepted, nameOf(treatmentItemName)),
  130: ({ treatmentItemName }) => row('skipped', texts.treatmentSkipped, nameOf(treatmentItemName)),
  140: ({ treatmentItemName }) => row('completed', texts.treatmentCompleted, quoted(treatmentItemName)),
  220: ({ labResultName }) => row('added', texts.labResultAdded, nameOf(labResultName)),
};

export const actionRow = ({ details, type }: HistoryAction): ActionRow | undefined => rows[type]?.(details);
