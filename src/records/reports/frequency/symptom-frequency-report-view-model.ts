/*
 * Reads the conditions with their symptoms and reduces them to a few bars, the longest-lasting
 * symptoms first. Without any symptom the report is unavailable.
 */
import type { Services } from '../../../shell/services';
import { ReportViewModel } from '../frame/report-view-model';
import { barsOf, type SymptomShare, symptomShares } from './symptom-shares';

/**
 * The condition's own `isActive` and `dateCompleted` are needed for symptoms without an end date.
 */
const FIELDS = 'isActive dateCompleted symptoms.isActive symptoms.name symptoms.dateCreated symptoms.dateCompleted';

/** Report on the symptoms that the patient has had for the most days. */
export class SymptomFrequencyReportViewModel extends ReportViewModel {
  bars: SymptomShare[] = [];

  constructor(protected override readonly services: Pick<Services, 'server' | 'site' | 'user' | 'viewService'>) {
    super(services);
  }

  protected async read(): Promise<void> {
    this.bars = barsOf(symptomShares(await this.services.server.condition.getAll({ select: FIELDS })));
    this.reportAvailable = this.bars.length > 0;
  }
}
