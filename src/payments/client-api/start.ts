import { clientApi } from './vemora-patient-app';

// A script of its own, so that those of editions find the object before the application is there.
clientApi();
