export { getCurrentParams, useEssentialsConfig } from './page-address';
export type { SignInServices } from './services';
export type { LoginSpecificService } from './specific/login-specific-service';
export { PatientLoginSpecificService } from './specific/patient-login-specific-service';
export { createPageServices } from './start/create-services';
export { completePageValues } from './start/page-defaults';
export { startPage } from './start/start-page';
export type { ViewEntry } from './views/define-view';
export { LoginViews } from './views/login-views';
