import { WhiteLabelEventEmitter } from '../../shell/hooks/white-label-events';
import { clientApi } from './vemora-patient-app';

// A script of its own, so that those of editions find the object and the page's events before the application is there.
clientApi();
WhiteLabelEventEmitter.Get();
