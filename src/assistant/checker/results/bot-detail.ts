import type { MedicalSummary } from '../../../records';

/** View model of the screen with general medical information about a possible condition. */
export interface BotDetailViewModel {
  summaries: MedicalSummary[];
  askDoctor(): void;
}
