import type { MedicalSummary } from '../../../records';

/** What the public knows about an illness. */
export interface BotDetailViewModel {
  summaries: MedicalSummary[];
  askDoctor(): void;
}
