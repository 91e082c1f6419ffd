/** Whether the person agreed to the terms on this page. */
export interface TermsAcceptance {
  readonly userAccepted: boolean;
  markTermsAccepted(flag: boolean): void;
  /** Asks, unless it was done already. */
  navigateToAcceptTerms(
    onAccepted: () => void,
    onDeclined?: () => void,
    options?: { labelForLoggedUser?: boolean },
  ): void;
}
