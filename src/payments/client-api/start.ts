import { WhiteLabelEventEmitter } from '../../shell/hooks/white-label-events';
import { clientApi } from './vemora-patient-app';

// This separate script runs first, so that scripts of clinics can use the global object `VemoraPatientApp` and the
// page's events before the application is loaded.
clientApi();
WhiteLabelEventEmitter.Get();
