import { Refusal } from '../http/refusal';
import { namesIn } from './known-fields';
import type { Operation } from './operation';

type Verb = Operation['verb'];

interface Known {
  verbs: Verb[];
  /** fields that a search can use */
  searched?: string[];
}

const changes: Verb[] = ['updateOne', 'deleteOne'];
/** Operations for records that are stored inside another record, such as the symptoms of a condition. There is none for
 *  reading, because these records are only read together with that other record. */
const child: Known = { verbs: ['add', ...changes] };

/** Operations that the real service is known to support. The keys are the names of the records in request paths. */
const operations: Record<string, Known> = {
  condition: { verbs: ['getAll', 'getOne', ...changes], searched: ['isActive', 'name', 'symptoms.name'] },
  symptom: child,
  note: child,
  treatment: { verbs: [], searched: ['isActive', 'conditionId'] },
  treatmentItem: child,
  action: { verbs: [], searched: ['type', 'date', 'details.conditionId'] },
  treatmentEfficiency: { verbs: ['getAll'] },
  profile: { verbs: ['getAll', 'updateOne'] },
  labResult: child,
  vitalArchive: { verbs: [], searched: ['type', 'date'] },
  image: { verbs: ['getById', ...changes], searched: ['isRecording'] },
  message: { verbs: ['getOne'], searched: ['shareId', 'date'] },
  share: { verbs: ['getAll', 'getOne', 'add', ...changes], searched: ['dateUpdated'] },
  feedback: { verbs: ['add'] },
};

/** Refuses operations that the real service may lack, so that developers notice such a request before patients do. */
export function keepToOperations(service: string, operation: Operation): void {
  const { searched = [], verbs } = operations[service] ?? { verbs: [] };
  const names = operation.verb === 'getWhere' ? namesIn(operation.filter) : [];
  const isKnown = names.length ? names.every((name) => searched.includes(name)) : verbs.includes(operation.verb);
  if (!isKnown)
    throw new Refusal(404, 'The real service is not known to answer this. If it does, name it in known-operations.ts.');
}
