/** Pages of the company and its other application. */
export interface OutsidePages {
  openTermsAndConditions(): void;
  openPrivacyPolicy(): void;
  goToVemoraSite(): void;
  /** the doctors' application */
  openOtherApp(): void;
}
