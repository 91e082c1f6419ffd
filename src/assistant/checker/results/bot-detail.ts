import type { MedicalSummary } from '../../../records';

/** Public information about an illness. */
export interface BotDetailViewModel {
  summaries: MedicalSummary[];
  askDoctor(): void;
}
