/** The ways on which the service reaches the user. */
export interface Notifications {
  /** `force` also after they were stopped for good */
  start(force?: boolean): void;
  stop(forGood?: boolean): void;
  /** Nothing for this user arrives here any more. Rejects when the phone is still registered for them. */
  signOut(): Promise<void>;
}
