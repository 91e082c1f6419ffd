import type { MedicalSummary } from '../../../records';

/** What the public knows about an illness. */
export interface BotDetailViewModel {
  name: string;
  summaries: MedicalSummary[];
  askDoctor(): void;
}
